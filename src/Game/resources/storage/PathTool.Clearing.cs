using System.Collections;
using System.Globalization;

namespace Meridel;

// After an upgrade of the program, what older versions left under the persistent root goes.
public static partial class PathTool
{
    private static readonly string[] Log = ["rtLog.txt"];
    private static readonly string[] Replays = ["Rec"];
    private static readonly string[] Captures = ["advertisement", "Shop"];
    private static readonly string[] SharedPicture = ["Logo/share_icon_big.png"];
    private static readonly string[] FriendPictures = ["ImagesFB"];
    private static readonly string[] UserStores = ["FriendChat.dat", "ArmyGroupChat.dat", "User.data"];

    // Without a version the next start extracts the packaged resources. Only the mark of a switch goes before it: that
    // would bring back a version whose files are gone.
    private static readonly string[] Installation = [StagedFiles.Mark, "version.assets", "update.assets"];
    private static readonly string[] Resources = [.. Installation, "PatchList.asset", "AssetBundle"];

    /// <summary>This run is the first of a newer package.</summary>
    private static bool isNeedCheck;

    /// <summary>Looks for an upgrade; nobody waits for it.</summary>
    public static void CheckVersion()
    {
        if (isOpenFunction)
            Game.Instance!.Run(ClearAfterUpgrade());
    }

    /// <summary>For scripts: the player's stored files of an older version. Only after an upgrade.</summary>
    public static void ClearAllChache_User()
    {
        LogClearing("ClearAllChache_User");
        if (!isOpenFunction || !isNeedCheck)
            return;

        var user = Path.Join(PersistentCachePath, Client.Instance.GlobalId.ToString(CultureInfo.InvariantCulture));
        Delete(user, FriendPictures);
        Delete(user, UserStores);
    }

    public static void ClearCache_RES() => Delete(PersistentCachePath, Resources);

    /// <summary>
    /// The next start begins with the packaged resources, and deletes the installed ones. Until then the game runs on those:
    /// old and new ones would not fit together.
    /// </summary>
    internal static void GiveUpInstalledResources() => Delete(PersistencePath_RES, Installation);

    /// <summary>
    /// The packaged file takes the place of a damaged one. The list goes with it: without it the next update compares the
    /// files themselves, and brings this one again.
    /// </summary>
    /// <returns>Whether there was one.</returns>
    internal static bool GiveUpInstalled(string name)
    {
        if (!File.Exists(Path.Join(PersistencePath_RES, name)))
            return false;

        Delete(PersistencePath_RES, [name, "update.assets"]);
        return true;
    }

    internal static IEnumerator ClearAfterUpgrade()
    {
        using var request = OwnFolders.Request(ResourceBundleManager.GetStreamingContentPath() + VersionFile.Name);
        yield return request;

        if (request.Error is not null)
        {
            Repo.Warn("PathTool Log ,get version failed package folder ");
            yield break;
        }

        try
        {
            if (VersionFile.ReadPackaged(request.Text) is { Valid: true } package
                && VersionFile.Read(Path.Join(PersistentCachePath, VersionFile.Name)) is { Valid: true } recorded
                && package > recorded)
            {
                isNeedCheck = true;
                ClearAllChache();
            }
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (Repo.IsLog)
                Repo.LogError($"PathTool -{e}");
        }
    }

    private static void ClearAllChache()
    {
        LogClearing("ClearAllChache");
        foreach (var names in new[] { Log, Replays, Resources, Captures, SharedPicture })
            Delete(PersistentCachePath, names);
    }

    private static void LogClearing(string what)
    {
        if (Repo.IsLog)
            Repo.Log($"PathTool  {what} ....isOpenFunction={isOpenFunction},isNeedCheck={isNeedCheck}");
    }

    // Files and folders; a link is deleted itself, not what it leads to. What cannot be deleted stays.
    private static void Delete(string root, string[] names)
    {
        foreach (var name in names)
        {
            var path = Path.Join(root, name);
            try
            {
                if (Directory.Exists(path))
                    Directory.Delete(OwnFolders.Replaceable(path), recursive: true);
                else
                    File.Delete(OwnFolders.Replaceable(path));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Repo.LogWarning($"{path} not deleted: {e.Message}");
            }
        }
    }
}
