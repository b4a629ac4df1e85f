using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Meridel.Content;

/// <summary>
/// Puts the records that the game reads in place of the stages as they are arranged. A card may be dropped where no
/// obstacle of the scene stands, so the obstacles stand while the records are made.
/// </summary>
internal sealed class StageExport(Sources sources, SourceAssets assets, Faults faults)
{
    private static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        IgnoreReadOnlyProperties = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Converters =
        {
            new JsonStringEnumConverter(),
            new NumbersOf<Vector3>(Numbers),
            new NumbersOf<Quaternion>(rotation => Numbers(Node.ToAngles(rotation))),
        },
    };

    public void Run()
    {
        foreach (var file in sources.Below(Kind.StageGroup.Place).ToList())
        {
            var records = new Dictionary<string, SourceFile>();
            if (assets.Get<Node>(file)?.Get<StageGroupBuilder>() is { AreaGridSize: > 0 } group)
                Export(file, group, records);
            else
                faults.Add(file, $"needs a {nameof(StageGroupBuilder)} with an {nameof(group.AreaGridSize)} above 0");

            sources.Replace(file, records.Values, faults);
        }
    }

    private void Export(SourceFile file, StageGroupBuilder group, Dictionary<string, SourceFile> records)
    {
        var scene = PutUp(sources.Find($"{Kind.Scene.Place}{group.Name}"));
        group.ExportStage(asset =>
        {
            var record = Write(file, asset);
            if (!records.TryAdd(record.Asset, record) && !records[record.Asset].Bytes.AsSpan().SequenceEqual(record.Bytes))
                faults.Add(file, $"has two stages \"{asset.Name}\"");
        });
        scene.ForEach(node => node.DestroyNow());
    }

    /// <summary>Living copies of those parts of a scene that hold obstacles, also hidden ones.</summary>
    private List<Node> PutUp(SourceFile? scene)
    {
        var copies = new List<Node>();
        var volumes = new List<Volume>();
        foreach (var root in scene is null ? [] : assets.SceneOf(scene))
        {
            volumes.Clear();
            root.GetAllBelow(volumes, inactive: true);
            if (!volumes.Exists(volume => volume.Node.Layer == Layers.Number("Obstacle")))
                continue;

            var copy = root.Clone();
            copy.Name = root.Name;
            copies.Add(copy);
        }

        return copies;
    }

    private static SourceFile Write(SourceFile origin, DataAsset asset)
    {
        (Kind Kind, string Key, object Value) config = asset switch
        {
            StageAreaConfigData area => (Kind.StageArea, nameof(area.stageAreaConfig), area.stageAreaConfig),
            StageConfigData layout => (Kind.Stage, nameof(layout.Config), layout.Config),
            _ => throw new ArgumentException($"{asset} is no record of a stage"),
        };
        var json = new JsonObject
        {
            ["type"] = asset.GetType().Name,
            [config.Key] = JsonSerializer.SerializeToNode(config.Value, Options),
        };
        return new SourceFile($"{config.Kind.Place}{asset.Name}.json", JsonSerializer.SerializeToUtf8Bytes(json), origin);
    }

    private static float[] Numbers(Vector3 vector) => [vector.X, vector.Y, vector.Z];

    /// <summary>Writes a value as the list of numbers that the sources have for it. Turned nodes leave crumbs in the last digits.</summary>
    private sealed class NumbersOf<T>(Func<T, float[]> numbers) : JsonConverter<T>
    {
        public override T Read(ref Utf8JsonReader json, Type type, JsonSerializerOptions options) => throw new NotSupportedException();

        public override void Write(Utf8JsonWriter json, T value, JsonSerializerOptions options) =>
            JsonSerializer.Serialize(json, Array.ConvertAll(numbers(value), number => MathF.Round(number, 4) + 0f)); // no -0
    }
}
