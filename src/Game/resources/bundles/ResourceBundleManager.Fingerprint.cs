using System.Security.Cryptography;
using System.Text;

namespace Meridel;

// Two people see the same battle only when their games were given the same one.
public sealed partial class ResourceBundleManager
{
    // What units, bullets and stages are made of. Pictures, sounds and texts may differ.
    private static readonly string[] BattleFolders =
        ["allprefabs/army", "allprefabs/building", "allprefabs/other/bullet", "models", "scenes"];

    private static readonly string[] BattlePacks = Array.ConvertAll(
        [StartPack.Lua, StartPack.Excel, StartPack.Animation, StartPack.Bullet, StartPack.Stage, StartPack.StageArea],
        (StartPack pack) => Utility.GetMd5Hash(pack.Word));

    /// <summary>The same text in all games that show the same battle, wherever their packages were built.</summary>
    public string BattleFingerprint
    {
        get
        {
            var lines = new List<string>();
            foreach (var bundle in _bundleManifest?.Bundles ?? [])
            {
                if (DecidesBattles(bundle))
                    lines.Add($"{bundle} {_bundleManifest!.HashOf(bundle):x32}");
            }

            lines.Sort(StringComparer.Ordinal);
            return Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(string.Join('\n', lines))).AsSpan(0, 16));
        }
    }

    private static bool DecidesBattles(string bundle) =>
        Array.Exists(BattleFolders, folder => bundle.LastIndexOf('/') == folder.Length && bundle.StartsWith(folder, StringComparison.Ordinal))
        || BattlePacks.Contains(bundle);
}
