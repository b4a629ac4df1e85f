using System.Text.Json;
using System.Text.Json.Nodes;

namespace Meridel.Content;

/// <summary>Where on a stage cards may be dropped: wherever no obstacle of its scene stands. Without a scene that is everywhere.</summary>
internal static class DropGrid
{
    private const float High = 100; // metres, above all obstacles

    /// <summary>The stage area's record with its grid.</summary>
    public static byte[] AddTo(byte[] record, StageAreaConfig area, IEnumerable<Node> scene)
    {
        var obstacles = new List<Volume>();
        foreach (var root in scene)
            root.GetAllBelow(obstacles);

        // A volume knows its shape once somebody has asked for its bounds.
        obstacles.RemoveAll(volume =>
            !volume.Enabled || volume.Node.Layer != Layers.Number("Obstacle") || volume.Bounds.Extents == Vector3.Zero);

        var corner = area.PlayCardBounds.Center - area.PlayCardBounds.Extents;
        var rows = 1 + (int)(2 * area.PlayCardBounds.Extents.Z / area.AreaGridSize);
        var columns = 1 + (int)(2 * area.PlayCardBounds.Extents.X / area.AreaGridSize);
        var cells = new JsonArray();
        for (var cell = 0; cell < rows * columns; cell++)
        {
            var above = corner + new Vector3(cell % columns * area.AreaGridSize, High, cell / columns * area.AreaGridSize);
            cells.Add(!obstacles.Exists(volume => volume.Meets(new Ray(above, -Vector3.UnitY), out _, out _)));
        }

        var json = JsonNode.Parse(
            record,
            documentOptions: new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true })!;
        var config = json[nameof(StageAreaConfigData.stageAreaConfig)] ??= new JsonObject();
        config[nameof(StageAreaConfig.AreaGridMaxRow)] = rows;
        config[nameof(StageAreaConfig.AreaGridMaxCol)] = columns;
        config[nameof(StageAreaConfig.AreaGrid)] = cells;
        return JsonSerializer.SerializeToUtf8Bytes(json);
    }
}
