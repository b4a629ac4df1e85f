/*
 * Builds a small package on disk from the tables in the content folder and a few made-up stage
 * records. Write puts the settings into start.bundle, takes the data key from them, and then
 * writes one pack for the encrypted tables and one for each word in Records. Delete removes the
 * same files, so both get the names from Pack and must agree on the words. The folder AssetBundle
 * itself stays.
 */
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Meridel;

namespace Game.Tests;

/// <summary>As much of the game's package as the practice server reads: the real tables, and stages like the real ones.</summary>
internal static class TestPackage
{
    private const int Base = 801, Fort = 802, Tower = 201;

    /// <summary>
    /// Records with the same Word share one pack, so both stages end up in "stage". The Name
    /// becomes the file name inside it.
    /// </summary>
    private static readonly (string Word, string Name, string Record)[] Records =
    [
        ("stagearea", "meadow", """
            { "type": "StageAreaConfigData",
              "stageAreaConfig": { "Bounds": { "Extents": [10, 3, 25] }, "PlayCardBounds": { "Extents": [8, 3, 22] } } }
            """),
        ("stage", "meadow_duel", Layout(
            [(Base, 0, 20), (Tower, -5, 16), (Tower, 5, 16)],
            [(Base, 0, -20), (Tower, -5, -16), (Tower, 5, -16)])),
        ("stage", "meadow_guide", Layout([(Base, 0, 20)], [(Fort, 0, -20), (Tower, 0, -12)])),
    ];

    private static readonly string[] ServerTables =
        ["armorydata", "basecard", "callgroup", "experience", "npcdata", "skill", "skin", "stagedata", "stateeffect", "subskill"];

    public static void Write(string folder)
    {
        var settings = File.ReadAllBytes(Source("settings.json"));
        var start = new BundleWriter();
        start.Add("settings.json", settings);
        start.Write(Path.Combine(folder, "start.bundle"));

        // The settings may contain comments, which the parser would otherwise reject.
        using var json = JsonDocument.Parse(settings, new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip });
        // The key must be set before the tables are encrypted. It is the one in the packed
        // settings, so a reader finds there what it needs. Being static, it stays set after Write.
        LuaCrypto.Key = Convert.FromHexString(json.RootElement.GetProperty("DataKey").GetString()!);
        var tables = new BundleWriter();
        foreach (var table in ServerTables)
            tables.Add($"assets/restemp/exceldata/{table}.bytes", LuaCrypto.Encrypt(File.ReadAllBytes(Source($"exceldata/{table}.txt")))!);

        Directory.CreateDirectory(Path.Combine(folder, "AssetBundle"));
        tables.Write(Pack(folder, "excel"));
        foreach (var pack in Records.GroupBy(record => record.Word))
        {
            var records = new BundleWriter();
            foreach (var (word, name, record) in pack)
                records.Add($"assets/others/{word}/{name}.asset", Encoding.UTF8.GetBytes(record));

            records.Write(Pack(folder, pack.Key));
        }
    }

    public static void Delete(string folder)
    {
        File.Delete(Path.Combine(folder, "start.bundle"));
        // "stage" comes up twice here, which does no harm, because File.Delete ignores a file that
        // is already gone.
        foreach (var word in Records.Select(record => record.Word).Append("excel"))
            File.Delete(Pack(folder, word));
    }

    /// <param name="players">The units of each, the base first.</param>
    private static string Layout(params (int Id, int X, int Z)[][] players)
    {
        // A player's place in the list is both id and camp, and the first unit also gives the
        // player's own position. In meadow_duel player 0 stands at (0, 0, 20) and player 1 at (0,
        // 0, -20).
        var configs = players.Select((units, player) => $$"""
            { "PlayerId": {{player}}, "PlayerCamp": {{player}},
              "PlayerPositionConfigList": [{ "Position": [{{units[0].X}}, 0, {{units[0].Z}}] }],
              "UnitConfigList": [{{string.Join(", ", units.Select(Unit))}}] }
            """);
        return $$"""{ "type": "StageConfigData", "Config": { "PlayerConfig": [{{string.Join(", ", configs)}}] } }""";

        // All look to the middle.
        static string Unit((int Id, int X, int Z) unit) => $$"""
            { "ExcelId": {{unit.Id}}, "Position": [{{unit.X}}, 0, {{unit.Z}}], "Rotation": [0, {{(unit.Z > 0 ? 180 : 0)}}, 0] }
            """;
    }

    /// <summary>
    /// A pack's file name is the MD5 of its word in lower-case hex, without an extension.
    /// </summary>
    private static string Pack(string folder, string word) =>
        Path.Combine(folder, "AssetBundle", Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(word))));

    /// <summary>
    /// The compiler fills in the path of this source file, so callers must leave out the second
    /// argument. Three steps up from tests/Game/net lead to the root that holds content; moving the
    /// file would change that count.
    /// </summary>
    private static string Source(string name, [CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "..", "..", "..", "content", name);
}
