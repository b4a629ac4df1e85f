namespace Meridel;

// A stage is arranged on nodes: a group with the ground, the stages that lie on it, their players, and where these have
// their places and units. The builders hold the rest. The content program makes the records of them; no game has any.

/// <summary>The ground that the stages below it share. Its node has the name of the scene.</summary>
public sealed class StageGroupBuilder : Component
{
    /// <inheritdoc cref="StageAreaConfig.Bounds"/>
    public Bounds Bounds;

    /// <inheritdoc cref="StageAreaConfig.PlayCardBounds"/>
    public Bounds PlayCardBounds;

    /// <summary>The edge of a cell of the drop grid, in metres.</summary>
    public float AreaGridSize = 0.5f;

    /// <summary>Hands over the records of all stages below, each with its file's name. The scene must stand.</summary>
    public void ExportStage(Action<DataAsset> save)
    {
        // What it holds is hidden in a battle until a card is chosen.
        var walkArea = Scenes.Find("MaskLayer")?.Find("WalkArea");
        var stages = new List<StageBuilder>();
        Node.GetAllBelow(stages);

        walkArea?.Active = true;
        foreach (var stage in stages)
            stage.Export(this, save);

        walkArea?.Active = false;
    }
}
