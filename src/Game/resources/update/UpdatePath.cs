namespace Meridel;

/// <summary>Which files a server may send. The resource folder also holds what belongs to the player.</summary>
internal static class UpdatePath
{
    private static readonly HashSet<string> Kept = new(StringComparer.OrdinalIgnoreCase)
    {
        "User.data", "FriendChat.dat", "ArmyGroupChat.dat", "Rec", "WatchBattle", "Logo", "rtLog.txt",
        ResourceUpdateManager.NAME_LOCAL_CACHE_DATA_DIR,
    };

    public static bool IsAllowed(string folder, string path)
    {
        if (!SafePath.TryResolve(folder, path, out _) || StagedFiles.IsReserved(path))
            return false;

        // Some systems take a name with dots or blanks behind it for the same one.
        var first = path.Split('/')[0].TrimEnd('.', ' ');
        return !Kept.Contains(first) && !IsPlayer(first);
    }

    // Players have folders by their numbers.
    private static bool IsPlayer(string name) => name.AsSpan().TrimStart('-').IndexOfAnyExceptInRange('0', '9') < 0;
}
