using System.Collections;

namespace Meridel;

// The load itself, step by step, as the load screen shows it.
public sealed partial class ResourceLoadManager
{
    // The load counts in percent, its screen from 0 to 1.
    private const int phaseCount = 100;
    private const float phasePercent = 0.01f;

    /// <summary>True while the texts are read.</summary>
    public volatile bool isLanguageLoading;

    internal bool IsFinished { get; private set; }
    internal bool HasError { get; private set; }

    /// <summary>Percent of the load screen's bar after each step.</summary>
    private (string Name, Func<IEnumerator> Load, float Percent)[] Steps =>
    [
        ("Language", LoadTexts, 3),
        ("Shader", ResourceBundleManager.Instance.PrepareAssetBundle, 4),
        ("Lua", LoadScripts, 49),
        ("Anim", LoadAnimation, 50),
        ("Bullet", LoadBullet, 51),
        ("Stage", LoadStage, 52),
        ("StageArea", LoadStageArea, 54),
        ("Excel", LoadExcel, 99),
    ];

    internal void Load()
    {
        IsFinished = HasError = false;
        SetProgressTip(LanguageInternal.String(BuiltInText.Loading));
        SetProgress(0);
        if (Repo.IsLog)
            Repo.Log(ELogType.Load, "Start load resource.");

        Game.Instance!.Run(Watch(Game.Instance.Run(LoadInternal())));
    }

    public void SetFailed()
    {
        HasError = true;
        IsFinished = true;
    }

    /// <summary>The texts of the chosen language; all is done when the first step returns.</summary>
    public IEnumerator LoadLanguage()
    {
        isLanguageLoading = true;
        try
        {
            ReadTexts(Language.CurrentLanguageFileName);
        }
        finally
        {
            isLanguageLoading = false;
        }

        yield break;
    }

    public void ShowProgress(bool show) => StartScreens.Load?.Show(show);
    public void SetProgressTip(string tip) => StartScreens.Load?.SetProgressTip(tip);
    public void SetProgress(float percent) => StartScreens.Load?.SetProgress(percent * phasePercent);
    public float GetProgress() => StartScreens.Load?.GetProgress() ?? 0;
    public bool ProgressReached() => StartScreens.Load?.ProgressReached() ?? true;

    /// <summary>Ends at once while the load screen is not up.</summary>
    public IEnumerator SetProgressAndWait(float progress)
    {
        if (StartScreens.Load is not { IsShown: true })
            yield break;

        SetProgress(progress);
        do
            yield return null;
        while (!ProgressReached());
    }

    private IEnumerator LoadInternal()
    {
        var begin = Clock.RealNow;
        var missed = BundleFiles.Missed;
        yield return SetProgressAndWait(1);
        foreach (var (name, load, percent) in Steps)
        {
            var start = Clock.RealNow;
            yield return load();

            // Some data are missing, and the rest would be of another version: the player starts again.
            if (BundleFiles.Missed > missed)
                Fail();

            if (HasError)
                yield break;

            yield return SetProgressAndWait(percent);
            LogTime(name, start);
        }

        yield return SetProgressAndWait(phaseCount);
        LogTime("Total", begin);
        IsFinished = true;
    }

    // Who waits for the load must hear of a step that broke.
    private IEnumerator Watch(Routine load)
    {
        yield return load;
        if (load.Error is not null)
            Fail();
    }

    private IEnumerator LoadTexts()
    {
        yield return LoadLanguage();
        yield return SetProgressAndWait(2);
        Language.InitData();
    }

    // Without scripts there is no game.
    private IEnumerator LoadScripts()
    {
        var missed = BundleFiles.Missed;
        yield return LoadLua();
        if (LuaLoaded)
            yield break;

        if (!_haveReadLua && BundleFiles.Missed == missed)
            PathTool.GiveUpInstalledResources(); // the bundle is sound but has none: it would be the same at every start

        Fail();
    }

    private void Fail()
    {
        SetProgressTip(LanguageInternal.String(BuiltInText.FilesDamaged));
        LuaScript.TellStartFailed();
        SetFailed();
    }

    // They are read at once also later, when the player changes the language.
    private static void ReadTexts(string name)
    {
        var file = $"language/game/{name}{ResourceBundleManager.STR_RESOURCE_POSTNAME}";
        var path = ResourceBundleManager.GetFilePath(ResourceBundleManager.GetPlatformFolder(file), usedForWww: false);
        if (Repo.IsLoad)
            Repo.Log("Load Language: " + path);

        if (BundleFiles.Open(path) is not { } bundle)
        {
            Repo.LogError("Load language file failed: " + path);
            return;
        }

        if (bundle.Load(name, typeof(RawAsset)) is RawAsset texts)
            DataTableManager.Instance.LoadTable("text", texts.Bytes);
        else
            Repo.LogError("Load language data from ab failed: " + path);

        bundle.Close();
    }

    // The extraction screen is up at the start, the load screen after an update.
    private Func<float, IEnumerator?> ShareOfScripts()
    {
        if (StartScreens.Extract is not { IsShown: true } screen)
            return share => SetProgressAndWait(21 * share + 7);

        var from = screen.GetProgress();
        return share =>
        {
            screen.SetProgress(from + (ScriptsRead - from) * share);
            return null;
        };
    }

    // Scripts run once more after all data are there: the bar is full by then and stays so.
    private LuaLoadScreen? ScreenOfScripts() =>
        IsFinished ? null
        : StartScreens.Extract is { IsShown: true } screen ? LuaLoadScreen.Extraction(screen.SetProgress)
        : StartScreens.Load is { IsShown: true } ? LuaLoadScreen.Loading(SetProgress, SetProgressAndWait)
        : null;

    private static void LogTime(string what, float start)
    {
        if (Repo.IsInit)
            Repo.Log($"{what} use {Clock.RealNow - start} sec.");
    }
}
