namespace Meridel;

/// <summary>The settings of a survey of which assets are used. They live in memory only, and no file is touched.</summary>
public static class AssetTool
{
    private static bool _autoCollect;
    private static string _syncPath = "";

    public static bool inited { get; private set; }

    /// <summary>Paths are collected as they are loaded.</summary>
    public static bool autoCollect
    {
        get
        {
            initPrefs();
            return _autoCollect;
        }
        set
        {
            initPrefs();
            _autoCollect = value;
        }
    }

    /// <summary>The folder that the survey is kept in step with.</summary>
    public static string syncPath
    {
        get
        {
            initPrefs();
            return _syncPath;
        }
        set
        {
            initPrefs();
            _syncPath = value;
        }
    }

    /// <summary>The package folder up to "/Assets"; all of it when it has none.</summary>
    public static string projectName => WithSlashes(App.PackageFolder).Split("/Assets", 2)[0];

    public static string namePath => WithSlashes(Path.GetFullPath(App.PackageFolder + "/../Name"));

    public static string allNameFile => namePath + "/所有资源路径.txt";
    public static string usedNameFile => namePath + "/用到的资源路径.txt";
    public static string unusedNameFile => namePath + "/怀疑未用到的资源路径.txt";

    public static void initPrefs() => inited = true;

    private static string WithSlashes(string path) => path.Replace('\\', '/');
}
