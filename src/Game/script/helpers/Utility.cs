using System.Buffers.Binary;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Meridel;

/// <summary>Helpers without state, most of them for scripts.</summary>
public static partial class Utility
{
    private const string BundleFolder = "AssetBundle/";
    private const string NameLetters = "abcdefghijklmnopqrstuvwxyz_ABCDEFGHIJKLMNOPQRSTUVWXYZ";

    /// <summary>Where the files of the signed-in player lie, or those that all players share.</summary>
    public static string GetUserRootPath(bool isGlobal)
    {
        var player = Client.Instance;
        return isGlobal || player.GlobalId < 0
            ? PathTool.PersistencePath_User
            : Path.Combine(PathTool.PersistencePath_User, player.Server, player.GlobalId.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>32 hexadecimal digits.</summary>
    public static string GetMd5Hash(string input) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(input)));

    public static int GetByteLength(string input) => Encoding.UTF8.GetByteCount(input);

    /// <summary>The part of a path below the folder of bundles.</summary>
    public static string ABPath(string? url)
    {
        var start = url?.IndexOf(BundleFolder, StringComparison.Ordinal) ?? -1;
        return start < 0 ? url ?? "" : url![(start + BundleFolder.Length)..];
    }

    /// <summary>The highest byte first.</summary>
    public static string IPIntToString(int ipInt)
    {
        Span<byte> bytes = stackalloc byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, ipInt);
        return $"{bytes[0]}.{bytes[1]}.{bytes[2]}.{bytes[3]}";
    }

    public static string GetRandomName()
    {
        var name = new char[3 + Chance.Index(5)];
        for (var i = 0; i < name.Length; i++)
            name[i] = NameLetters[Chance.Index(NameLetters.Length)];

        return new string(name);
    }

    /// <summary>Whether the text is a whole number.</summary>
    public static bool LuaStingConvertToInt(string? name) =>
        int.TryParse(name, NumberStyles.Integer, CultureInfo.InvariantCulture, out _);

    /// <summary>Bits count from 1. The highest one always reads as clear.</summary>
    public static bool BinaryAndOP(int left, int bit) => (left & (1 << (bit + 31) % 32)) > 0;

    public static int toInt(Platform platform) => (int)platform;

    public static int GetZoneState(int serverState) => 0;

    public static bool IsIOS() => false;

    public static bool IsPad() => Device.Model.Trim().StartsWith("ipad", StringComparison.OrdinalIgnoreCase);

    /// <summary>Ignores numbers of no scene.</summary>
    public static void GotoScene(int sceneType)
    {
        if (sceneType >= 0 && sceneType < (int)SceneType.Count)
            SceneManager.Instance.GotoScene((SceneType)sceneType);
    }
}
