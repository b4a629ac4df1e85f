/*
 * Turns a stage arranged on nodes into the two records a battle loads: the layout and the ground.
 * StageGroupBuilder calls Export for each stage below it, passing itself for the bounds and cell
 * size and a callback that takes each record. The layout is gathered from the player builders
 * below this node; the drop grid is measured by casting rays down into the standing scene, so its
 * obstacles must be present and active by then.
 */
namespace Meridel;

/// <summary>One layout of a ground. Its players are below it.</summary>
public sealed class StageBuilder : Component
{
    private const float High = 100; // metres, above all obstacles

    public string ExportFileName = "Untitled";

    /// <inheritdoc cref="StageConfig.FrontLineMoveSpeed"/>
    public float FrontLineMoveSpeed = 4;
    public float FrontLineSelfBaseSpace = 5;
    public float FrontLineEnemyBaseSpace = 10;

    /// <summary>Row after row, true where no obstacle stands below the lowest corner of the cell.</summary>
    public bool[] GenerateAreaGridData(StageGroupBuilder group, out int rows, out int columns)
    {
        var (center, extents) = group.PlayCardBounds;
        var corner = center - extents;
        // The extra row and column give points on the far edge a cell: 20 metres at 0.5 make 41
        // rows, and the edge falls in row 40.
        rows = 1 + (int)(2 * extents.Z / group.AreaGridSize);
        columns = 1 + (int)(2 * extents.X / group.AreaGridSize);

        var obstacles = Layers.Mask("Obstacle");
        var isFree = new bool[rows * columns];
        for (var cell = 0; cell < isFree.Length; cell++)
        {
            // Index is row * columns + column, as StageAreaConfig.IsFree reads it: with 41
            // columns, cell 42 is row 1, column 1.
            var above = corner + new Vector3(cell % columns, 0, cell / columns) * group.AreaGridSize + High * Vector3.UnitY;
            isFree[cell] = !Space.CastRay(new Ray(above, -Vector3.UnitY), out _, 2 * High, obstacles);
        }

        return isFree;
    }

    internal void Export(StageGroupBuilder group, Action<DataAsset> save)
    {
        // StageConfig.GetPlayerConfig uses the player id as an index into this list, so the
        // players must be found in the order of their ids.
        var players = new List<StagePlayerBuilder>();
        Node.GetAllBelow(players);
        save(new StageConfigData
        {
            Name = ExportFileName,
            Config = new StageConfig
            {
                RelationConfig = EachForItself(),
                PlayerConfig = players.ConvertAll(player => player.Export()),
                FrontLineMoveSpeed = FrontLineMoveSpeed,
                FrontLineSelfBaseSpace = FrontLineSelfBaseSpace,
                FrontLineEnemyBaseSpace = FrontLineEnemyBaseSpace,
            },
        });

        var cells = GenerateAreaGridData(group, out var rows, out var columns);
        save(new StageAreaConfigData
        {
            Name = group.Name,
            stageAreaConfig = new StageAreaConfig
            {
                Bounds = group.Bounds,
                PlayCardBounds = group.PlayCardBounds,
                AreaGridMaxRow = rows,
                AreaGridMaxCol = columns,
                AreaGridSize = group.AreaGridSize,
                AreaGrid = cells,
            },
        });
    }

    /// <summary>A camp is allied with itself alone.</summary>
    private static StageRelationConfig EachForItself()
    {
        const int Camps = (int)CampType.Count;
        var relations = new StageRelationConfig();
        // RelationManager reads the same order: with four camps, pair 5 is camp 1 with itself,
        // pair 6 camp 1 with camp 2.
        for (var pair = 0; pair < Camps * Camps; pair++)
            relations.RelationList.Add(new StageRelation((int)(pair / Camps == pair % Camps ? RelationType.Allied : RelationType.Opposed)));

        return relations;
    }
}
