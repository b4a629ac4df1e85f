namespace Meridel;

/// <summary>
/// Opens the bundles that the game runs on. One that an update has installed and that cannot be opened would fail at
/// every start: so all that is installed goes, and the next start fetches it again.
/// </summary>
internal static class BundleFiles
{
    /// <summary>How often that has happened in this run.</summary>
    public static int Repairs { get; private set; }

    public static Bundle? Open(string path)
    {
        var bundle = Bundle.Open(OwnFolders.Readable(path));
        if (bundle is null)
            Repair(path);

        return bundle;
    }

    /// <summary>Reads on another thread. Its result is taken through <see cref="Opening.Finish"/>.</summary>
    public static Opening OpenLater(string path) => new(path, Bundle.OpenLater(OwnFolders.Readable(path)));

    private static void Repair(string path)
    {
        if (!SafePath.IsInside(PathTool.PersistencePath_RES, path))
            return;

        Repo.LogWarning($"Installed resources are dropped, one of them is damaged: {path}");
        PathTool.ClearInstalledResources();
        Repairs++;
    }

    internal sealed class Opening(string path, Request<Bundle> request) : IWaitable
    {
        public bool IsDone => request.IsDone;

        public string? Error => request.Error;

        /// <summary>Once, when it is done. Null for a missing or damaged file.</summary>
        public Bundle? Finish()
        {
            if (request.Result is null)
                Repair(path);

            return request.Result;
        }
    }
}
