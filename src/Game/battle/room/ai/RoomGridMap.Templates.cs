namespace Meridel;

// The blob of a unit: full weight under it, and one less with every cell farther out.
public sealed partial class RoomGridMap
{
    /// <summary>Metres that a blob reaches beyond its unit.</summary>
    public const int maxValue = 5;

    private const int CellsPerMetre = (int)(1 / GridSize);
    private const int FullWeight = maxValue * CellsPerMetre;

    private static readonly RoomGridMap[] mTemplates = MakeTemplates(count: 10);

    /// <summary>The blob for one metre more than the diameter, up to 10. All share it: move it, then add it.</summary>
    public static RoomGridMap GetTemplate(int diameter) => mTemplates[Math.Clamp(diameter, 0, mTemplates.Length - 1)];

    private static RoomGridMap[] MakeTemplates(int count)
    {
        var templates = new RoomGridMap[count];
        for (var i = 0; i < count; i++)
            templates[i] = MakeTemplate(diameter: i + 1);

        return templates;
    }

    private static RoomGridMap MakeTemplate(int diameter)
    {
        var side = (diameter + 2 * maxValue) * CellsPerMetre;
        var radius = diameter / 2;
        var map = new RoomGridMap(side, side);
        for (var i = 0; i < map._weights.Length; i++)
        {
            var cellsBeyond = Mathfx.Round((map.PointOf(i / side, i % side).Length() - radius) * CellsPerMetre);
            map._weights[i] = (byte)Math.Clamp(FullWeight - cellsBeyond, 0, FullWeight);
        }

        return map;
    }
}
