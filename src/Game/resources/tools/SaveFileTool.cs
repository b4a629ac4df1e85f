namespace Meridel;

/// <summary>
/// Where a survey of the assets in use hooks in: the loaders tell <see cref="LoadAssetPath"/> of all that they load.
/// The game itself records nothing.
/// </summary>
public static class SaveFileTool
{
    public static List<string> saveStr = [];
    public static bool isOne = true;

    public static bool LoadAssetPath(string path) => false;

    public static bool __loadAssetPath(string path) => false;

    public static void SaveFile(string str, string path) { }

    public static string RegroupPath(string path) => "";

    public static List<string>? ReadFile(string path) => null;

    public static void ClearFile(string path) { }
}
