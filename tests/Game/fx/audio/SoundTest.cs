using System.Buffers.Binary;

namespace Game.Tests;

/// <summary>The game with its sound object and clips of steady levels, so that the tape tells who plays how loud.</summary>
public abstract class SoundTest : BundleTest
{
    private const int Rate = 48000;

    private readonly List<Node> _nodes = [];

    protected SoundTest()
    {
        Add("audio/audioprefab/gamesound.json", ContentFile("audio/audioprefab/gamesound.json"));
        Add("scenes/silence.json", """{ "nodes": [] }""");
        AddFiles();
        Start();

        // The music of whatever scene the test before has left would begin at once.
        var leave = Meridel.Game.Instance!.Run(SceneManager.Instance.LoadSceneAsync("Silence"));
        RunUntil(() => leave.IsDone);
        NewPool.Init(); // as in every scene that has sounds
        Node? template = null;
        Manager.LoadResource("Audio/AudioPrefab/GameSound", null, typeof(Node), (asset, _) => template = (Node)asset!);
        RunUntil(() => template is not null);
        Track(template!.Clone());
        RunUntil(() => NewPool.AudioData!.IsLoadObjectComplete("MusicBGAudioData.asset"));
    }

    protected static AudioManager Audio => AudioManager.Instance!;

    /// <summary>What is heard now.</summary>
    protected static float Heard => Play(0.02f)[^1];

    public override void Dispose()
    {
        Front.Sound!.Tape = null;
        foreach (var node in _nodes)
            node.DestroyNow();

        foreach (var pool in (NewSpawnPool[])[NewPool.Audio!, NewPool.AudioData!, NewPool.AudioPrefab!])
            pool.Destroy();

        AudioPoolOptimizer.Clear();
        foreach (var bus in (string[])["Master", "Music", "Sounds"])
            SoundBus.Named(bus).Volume = 1;

        base.Dispose();
    }

    /// <summary>The bundles of the test. Here no scene has music.</summary>
    protected virtual void AddFiles() => Add("others/audiodata/musicbgaudiodata.json", """{ "type": "MusicBGAudioData" }""");

    protected void AddClip(string name, float level, float seconds) => Add($"audio/{name}.wav", Wave(seconds, _ => level));

    protected Node Track(Node node)
    {
        _nodes.Add(node);
        return node;
    }

    protected SoundSource Source() => Track(new Node("Source")).Add<SoundSource>();

    /// <summary>Heard alike from everywhere, for so many seconds or without end.</summary>
    protected static SoundClass Steady(float level, int priority = 1, float seconds = 0) => new()
    {
        clipFrom = ClipFrom.Clip,
        clipName = $"Steady {level}",
        audioClip = Clip(Wave(seconds > 0 ? seconds : 0.1f, _ => level)),
        is2D = true,
        isLoop = seconds == 0,
        priority = priority,
    };

    /// <summary>The left side of what is played in so many seconds of frames.</summary>
    protected static float[] Play(float seconds)
    {
        var tape = Front.Sound!.Tape = [];
        Frame((int)MathF.Ceiling(seconds / Clock.StepLength) + 1);
        Front.Sound.Tape = null;
        return [.. tape.Where((_, i) => i % 2 == 0)];
    }

    protected static Sound Clip(byte[] file)
    {
        Write("clip.bundle", ("clip.wav", file));
        var bundle = Bundle.Open(Path.Combine(App.PackageFolder, "AssetBundle/clip.bundle"))!;
        var clip = (Sound)bundle.Load("clip", typeof(Sound))!;
        bundle.Close();
        return clip;
    }

    /// <summary>A .wav file of 16 bits.</summary>
    protected static byte[] Wave(float seconds, Func<float, float> levelAt)
    {
        var count = (int)(seconds * Rate);
        var file = new byte[44 + count * 2];
        "RIFF    WAVEfmt "u8.CopyTo(file);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(16), 16);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(20), 1 << 16 | 1); // one channel of plain samples
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(24), Rate);
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(32), 16 << 16 | 2);
        "data"u8.CopyTo(file.AsSpan(36));
        BinaryPrimitives.WriteInt32LittleEndian(file.AsSpan(40), count * 2);
        for (var i = 0; i < count; i++)
            BinaryPrimitives.WriteInt16LittleEndian(file.AsSpan(44 + i * 2), (short)(levelAt((float)i / Rate) * 32768));

        return file;
    }
}
