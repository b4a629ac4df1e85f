using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using System.Text.Json;
using Meridel;

namespace Game.Tests;

/// <summary>As much of the game's package as the practice server reads, made of the real content.</summary>
internal static class TestPackage
{
    public static void Write(string folder)
    {
        var settings = File.ReadAllBytes(Source("settings.json"));
        var start = new BundleWriter();
        start.Add("settings.json", settings);
        start.Write(Path.Combine(folder, "start.bundle"));

        using var json = JsonDocument.Parse(settings, new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip });
        LuaCrypto.Key = Convert.FromHexString(json.RootElement.GetProperty("DataKey").GetString()!);
        var tables = new BundleWriter();
        foreach (var table in (string[])["basecard", "experience", "stagedata"])
            tables.Add($"assets/restemp/exceldata/{table}.bytes", LuaCrypto.Encrypt(File.ReadAllBytes(Source($"exceldata/{table}.txt")))!);

        Directory.CreateDirectory(Path.GetDirectoryName(Tables(folder))!);
        tables.Write(Tables(folder));
    }

    public static void Delete(string folder)
    {
        File.Delete(Path.Combine(folder, "start.bundle"));
        File.Delete(Tables(folder));
    }

    private static string Tables(string folder) => Path.Combine(folder, "AssetBundle", Convert.ToHexStringLower(MD5.HashData("excel"u8)));

    private static string Source(string name, [CallerFilePath] string here = "") =>
        Path.Combine(Path.GetDirectoryName(here)!, "..", "..", "..", "content", name);
}
