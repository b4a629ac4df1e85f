namespace Meridel;

/// <summary>
/// Opens the bundles that the game runs on. One that an update has installed may be damaged, and would fail at every
/// start: so the next one begins with the packaged resources. One that cannot be read just now may well be sound.
/// </summary>
internal static class BundleFiles
{
    /// <summary>How many installed ones this run has had to do without.</summary>
    public static int Missed { get; private set; }

    public static Bundle? Open(string path)
    {
        var bundle = Bundle.Open(OwnFolders.Readable(path));
        if (bundle is null)
            NoteFailure(path);

        return bundle;
    }

    /// <summary>Reads on another thread. Its result is taken through <see cref="Opening.Finish"/>.</summary>
    public static Opening OpenLater(string path) => new(path, Bundle.OpenLater(OwnFolders.Readable(path)));

    private static void NoteFailure(string path)
    {
        if (!SafePath.IsInside(PathTool.PersistencePath_RES, path))
            return;

        Missed++;
        if (!Bundle.IsDamaged(OwnFolders.Readable(path)))
            return;

        Repo.LogWarning($"The next start begins with the packaged resources, an installed one is damaged: {path}");
        PathTool.GiveUpInstalledResources();
    }

    internal sealed class Opening(string path, Request<Bundle> request) : IWaitable
    {
        public bool IsDone => request.IsDone;

        public string? Error => request.Error;

        /// <summary>Once, when it is done. Null for a missing or damaged file.</summary>
        public Bundle? Finish()
        {
            if (request.Result is null)
                NoteFailure(path);

            return request.Result;
        }
    }
}
