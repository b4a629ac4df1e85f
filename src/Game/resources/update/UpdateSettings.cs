using System.Text.Json;

namespace Meridel;

/// <summary>What a deployment sets for updates, in "settings.json" of its package. All sizes are bytes.</summary>
internal static class UpdateSettings
{
    private const long UsualVersion = 4 << 10, UsualList = 16 << 20, UsualFile = 1 << 30;

    /// <summary>Of a version or signature file.</summary>
    public static long LargestVersion { get; private set; } = UsualVersion;
    public static long LargestList { get; private set; } = UsualList;
    /// <summary>Of a resource, packed or not.</summary>
    public static long LargestFile { get; private set; } = UsualFile;

    public static void Read(JsonElement settings)
    {
        UpdateSignature.PublicKey = settings.TryGetProperty("SigningKey", out var key) ? key.GetString() ?? "" : "";
        UpdateSignature.AllowsUnsigned = settings.TryGetProperty("AllowsUnsignedUpdates", out var allows) && allows.GetBoolean();
        LargestVersion = Size("LargestVersion", UsualVersion);
        LargestList = Size("LargestList", UsualList);
        LargestFile = Size("LargestFile", UsualFile);

        long Size(string name, long usual) => settings.TryGetProperty(name, out var size) ? size.GetInt64() : usual;
    }
}
