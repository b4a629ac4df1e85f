using System.Text.Json;

namespace Meridel.Content;

/// <summary>How a bone stands at one frame: angles in degrees, offset from its place, scale.</summary>
internal readonly record struct BonePose(Vector3 Angles, Vector3 Offset, float Scale);

/// <summary>
/// The movement of one bone in a clip. It starts and ends slowly at each row, as living things do; the file gets a key
/// for each frame that a straight line would miss.
/// </summary>
internal sealed class BoneMotion
{
    private const float FrameRate = 30;

    private readonly BonePose[] _frames;

    /// <summary>Rows of [frame, x, y, z], where wanted followed by an offset x, y, z and a scale.</summary>
    /// <param name="steady">Wheels turn without a pause at each row.</param>
    public BoneMotion(JsonElement rows, int frames, bool steady)
    {
        var keys = new List<(int Frame, BonePose Pose)>();
        foreach (var row in rows.EnumerateArray())
        {
            var numbers = row.EnumerateArray().Select(number => number.GetSingle()).ToArray();
            if (numbers.Length is not (4 or 7 or 8))
                throw new RecipeException($"{row} is no row of 4, 7 or 8 numbers");

            Moves |= numbers.Length >= 7;
            Grows |= numbers.Length == 8;
            keys.Add(((int)numbers[0], new BonePose(
                new Vector3(numbers.AsSpan(1, 3)),
                numbers.Length < 7 ? Vector3.Zero : new Vector3(numbers.AsSpan(4, 3)),
                numbers.Length < 8 ? 1 : numbers[7])));
        }

        _frames = new BonePose[frames + 1];
        for (var frame = 0; frame <= frames; frame++)
            _frames[frame] = At(keys, frame, steady);
    }

    public bool Moves { get; }
    public bool Grows { get; }

    public Dictionary<float, T> Keys<T>(Func<BonePose, T> convert)
    {
        var keys = new Dictionary<float, T> { [0] = convert(_frames[0]) };
        for (var from = 0; from < _frames.Length - 1;)
        {
            var to = from + 1;
            while (to < _frames.Length - 1 && IsStraight(from, to + 1))
                to++;

            keys.Add(to / FrameRate, convert(_frames[to]));
            from = to;
        }

        return keys;
    }

    private static BonePose At(List<(int Frame, BonePose Pose)> keys, int frame, bool steady)
    {
        var next = keys.FindIndex(key => key.Frame >= frame);
        if (next < 0)
            return keys[^1].Pose;

        if (next == 0 || keys[next].Frame == frame)
            return keys[next].Pose;

        var (from, to) = (keys[next - 1], keys[next]);
        var way = (float)(frame - from.Frame) / (to.Frame - from.Frame);
        return Mix(from.Pose, to.Pose, steady ? way : way * way * (3 - 2 * way));
    }

    private static BonePose Mix(BonePose from, BonePose to, float way) => new(
        Vector3.Lerp(from.Angles, to.Angles, way), Vector3.Lerp(from.Offset, to.Offset, way), float.Lerp(from.Scale, to.Scale, way));

    private bool IsStraight(int from, int to)
    {
        // Between two keys a bone takes the shorter way round.
        if (Vector3.Distance(_frames[from].Angles, _frames[to].Angles) > 90)
            return false;

        for (var frame = from + 1; frame < to; frame++)
        {
            var line = Mix(_frames[from], _frames[to], (float)(frame - from) / (to - from));
            var real = _frames[frame];
            if (Vector3.Distance(line.Angles, real.Angles) > 0.7f || Vector3.Distance(line.Offset, real.Offset) > 0.003f ||
                MathF.Abs(line.Scale - real.Scale) > 0.01f)
                return false;
        }

        return true;
    }
}
