/*
 * Builds test ground from box volumes, one for each cell and one more for each wall, and lays a
 * PathGrid over it. Rows may differ in length, but the first one sets the grid's width.
 */
namespace Engine.Tests;

/// <summary>Ground drawn as text, one cell of a metre for each character, z downwards: # is a wall, ~ has no ground.</summary>
internal static class Yard
{
    public const int GroundLayer = 8, WallLayer = 9;

    public static PathGrid Lay(params string[] rows)
    {
        for (var z = 0; z < rows.Length; z++)
        {
            for (var x = 0; x < rows[z].Length; x++)
            {
                // Blocks are one metre high, so the ground's top lies at y = 0 and walls stand on
                // it up to 1.
                if (rows[z][x] != '~')
                    Block(At(x, z) with { Y = -0.5f }, GroundLayer);
                if (rows[z][x] == '#')
                    Block(At(x, z) with { Y = 0.5f }, WallLayer);
            }
        }

        var half = new Vector3(rows[0].Length, 4, rows.Length) / 2;
        var grid = new Node("Grid").Add<PathGrid>();
        // The drawing starts at the origin, so half its size is both the centre and the reach to
        // each side.
        grid.Area = new Bounds(half with { Y = 0 }, half);
        grid.GroundLayers = 1 << GroundLayer;
        grid.ObstacleLayers = 1 << WallLayer;
        return grid;
    }

    public static Vector3 At(float x, float z) => new(x + 0.5f, 0, z + 0.5f);

    public static BoxVolume Block(Vector3 center, int layer)
    {
        var box = new Node("Block") { Position = center, Layer = layer }.Add<BoxVolume>();
        box.Size = Vector3.One;
        return box;
    }
}
