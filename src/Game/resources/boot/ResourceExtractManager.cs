/*
 * Decides at the start whether the packaged files have to be copied, and leads through the
 * copying. Extract clears the flags and starts ExtractInternal, which reads both versions and then
 * either keeps the resource folder or hands over to ExtractAll. Steps return no result: they call
 * SetFailed, and TellFailure after them shows a text and lets the coroutine end. Whoever started
 * it polls IsFinished and then reads HasError.
 */
using System.Collections;

namespace Meridel;

/// <summary>
/// Copies what the package names in "extract.assets" to the resource folder, where an update can replace it. Only a
/// resource folder that is newer than the package is left as it is, or one that has it all already.
/// </summary>
public sealed partial class ResourceExtractManager
{
    private const string ExtractFile = "extract.assets";
    private const string UpdateFile = ResourceUpdateManager.NAME_UPDATE_FILE_NAME;
    private const string AssetBundleDir = ResourceBundleManager.STR_FOLDER_PLATFORM;

    private ClientVersion streamingGameVersion = new(), persistentGameVersion = new();
    private string[] extractFileList = [];
    private bool _isDiskFull;

    public static ResourceExtractManager Instance { get; } = new();

    internal bool IsFinished { get; private set; }
    internal bool HasError { get; private set; }

    internal void Extract()
    {
        // Cleared before the coroutine starts, so that a poll right after this call cannot see the
        // result of an earlier run.
        IsFinished = HasError = _isDiskFull = false;
        SetVersionNum(LanguageInternal.String(BuiltInText.Version));
        SetProgressTip(LanguageInternal.String(BuiltInText.CheckingFiles), true);
        SetProgress(0.02f);
        LogInit("Start extract resource.");
        Game.Instance!.Run(ExtractInternal());
    }

    /// <summary>
    /// A failure also counts as finished; otherwise those who poll IsFinished would wait forever.
    /// </summary>
    public void SetFailed()
    {
        HasError = true;
        IsFinished = true;
    }

    /// <summary>Whether the first is newer.</summary>
    public bool CompareVersion(ClientVersion version1, ClientVersion version2) => version1 > version2;

    private IEnumerator ExtractInternal()
    {
        if (Repo.IsLoad)
            Repo.Log("persistent path=" + PathTool.PersistencePath_RES);

        // Comes before anything is read from the resource folder, because it works on that same
        // folder. Its own faults are logged and do not stop the start.
        RecoverFiles();
        yield return LoadStreamingGameVersion();
        if (TellFailure(BuiltInText.VersionUnreadable))
            yield break;

        SetProgress(0.04f);
        yield return null;

        LogInit("Check persistent game version.");
        LoadPersistentGameVersion();
        if (TellFailure(BuiltInText.VersionUnreadable))
            yield break;

        SetProgress(0.06f);
        yield return null;

        LogInit($"Check persistent game version done, game version:{persistentGameVersion}.");
        LogInit($"Compare game version, persistent : {persistentGameVersion}, streaming : {streamingGameVersion}.");
        // Only a strictly newer folder is kept unchecked. With 1.2.4 in the folder and 1.2.3 in
        // the package no file is compared; with 1.2.3 in both, ExtractAll compares them all.
        if (persistentGameVersion.Valid && CompareVersion(persistentGameVersion, streamingGameVersion))
        {
            SetProgress(0.08f);
            yield return null;
            SetVersionInfo(persistentGameVersion);
            SetProgress(0.1f);
        }
        else
        {
            SetVersionInfo(streamingGameVersion);
            yield return ExtractAll();
            // ExtractAll has shown its text and SetFailed has raised IsFinished, so there is
            // nothing left to do but end.
            if (HasError)
                yield break;

            SetProgress(0.3f);
        }

        // Lets the bar catch up before the next stage hides this screen. Without a screen this is
        // true at once.
        while (!ProgressFinished())
            yield return null;

        IsFinished = true;
    }

    private IEnumerator ExtractAll()
    {
        LogInit("Retrieve extract file list.");
        yield return LoadExtractFileList();
        if (!HasError)
        {
            // Asked only when the list was read. Leaving here keeps HasError false, so the caller
            // goes on just as after a copy.
            if (IsExtracted())
                yield break;

            // Old bundles go before the copying, as those missing from the list would otherwise
            // stay. A failure here is told by the same check as one of the list.
            DeltePersistentDirFile();
        }

        if (TellFailure(BuiltInText.CannotStart))
            yield break;

        SetProgress(0.2f);
        yield return null;

        LogInit("Retrieve extract file list done.");
        LogInit("Begin extract file.");
        yield return LoadExtractFile();
        if (TellFailure(_isDiskFull ? BuiltInText.DiskFull : BuiltInText.CopyFailed))
            yield break;

        // The manifest is another one now.
        ResourceBundleManager.Startuped = false;
        LogInit("End extract file.");
    }

    // True when there is one.
    private bool TellFailure(int tip)
    {
        // The failed step has set the flags already; this adds only the text for the player.
        if (HasError)
            SetProgressTip(LanguageInternal.String(tip), false);

        return HasError;
    }

    private static void LogInit(string line)
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.Init, line);
    }
}
