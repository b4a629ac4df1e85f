using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Meridel;

namespace Game.Tests;

/// <summary>As much of the game's package as the practice server reads, made of the real content.</summary>
internal static class TestPackage
{
    private static readonly string[] Records = ["stage", "stagearea"];

    private static readonly string[] ServerTables =
        ["armorydata", "basecard", "callgroup", "experience", "npcdata", "skill", "skin", "stagedata", "stateeffect", "subskill"];

    public static void Write(string folder)
    {
        var settings = File.ReadAllBytes(Source("settings.json"));
        var start = new BundleWriter();
        start.Add("settings.json", settings);
        start.Write(Path.Combine(folder, "start.bundle"));

        using var json = JsonDocument.Parse(settings, new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip });
        LuaCrypto.Key = Convert.FromHexString(json.RootElement.GetProperty("DataKey").GetString()!);
        var tables = new BundleWriter();
        foreach (var table in ServerTables)
            tables.Add($"assets/restemp/exceldata/{table}.bytes", LuaCrypto.Encrypt(File.ReadAllBytes(Source($"exceldata/{table}.txt")))!);

        Directory.CreateDirectory(Path.Combine(folder, "AssetBundle"));
        tables.Write(Pack(folder, "excel"));
        foreach (var word in Records)
        {
            var records = new BundleWriter();
            foreach (var file in Directory.GetFiles(Source($"others/{word}")))
                records.Add($"assets/others/{word}/{Path.GetFileNameWithoutExtension(file)}.asset", File.ReadAllBytes(file));

            records.Write(Pack(folder, word));
        }
    }

    public static void Delete(string folder)
    {
        File.Delete(Path.Combine(folder, "start.bundle"));
        foreach (var word in Records.Append("excel"))
            File.Delete(Pack(folder, word));
    }

    private static string Pack(string folder, string word) =>
        Path.Combine(folder, "AssetBundle", Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(word))));

    private static string Source(string name, [CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "..", "..", "..", "content", name);
}
