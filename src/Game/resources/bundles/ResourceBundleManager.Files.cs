using System.Collections;

namespace Meridel;

// Where the files lie. What an update has put into the resource folder hides the packaged file of the same name.
public sealed partial class ResourceBundleManager
{
    public const string STR_FOLDER_PLATFORM = "AssetBundle";
    public const string STR_RESOURCE_ASSET_BUNDLE_MANIFEST = "AssetBundle/AssetBundle";

    private const long LongestText = 64 << 20;

    public static string GetPlatformFolder(string subFolder) => $"{STR_FOLDER_PLATFORM}/{subFolder}";

    public static string GetAssetBundleManifestFile() => STR_RESOURCE_ASSET_BUNDLE_MANIFEST;

    /// <summary>The resource folder. Web requests take another form of it than file reads.</summary>
    public static string GetPersistentContentPath(bool usedForWww = true) => FolderPath(PathTool.PersistencePath_RES, usedForWww);

    /// <summary>The package folder.</summary>
    public static string GetStreamingContentPath(bool usedForWww = true) =>
        FolderPath(App.PackageFolder, usedForWww && App.Platform != Platform.Android); // there it is an address already

    /// <summary>Names may come from scripts and tables; one that leads elsewhere has no file.</summary>
    public static string GetFilePath(string filename, bool usedForWww = true)
    {
        if (SafePath.TryResolve(PathTool.PersistencePath_RES, filename, out var updated) && File.Exists(updated))
            return GetPersistentContentPath(usedForWww) + filename;

        var isSafe = SafePath.TryResolve(App.PackageFolder, filename, out _);
        return GetStreamingContentPath(usedForWww) + (isSafe ? filename : "");
    }

    public static string GetLocalFilePath(string filename) => GetFilePath(filename, usedForWww: false);

    /// <summary>Reads a text file below "AssetBundle/" over some frames.</summary>
    public void LoadFileStream(string strFilePath, TextResCallBackHandle hTcB, object? param = null) =>
        Game.Instance!.Run(ReadText(GetPlatformFolder(strFilePath), hTcB, param));

    public byte[] LoadFileStream(string strFilePath)
    {
        if (Repo.IsLoad)
            Repo.Log("LoadFileStream: " + strFilePath);

        return File.ReadAllBytes(OwnFolders.Readable(GetLocalFilePath(strFilePath)));
    }

    public string LoadFileAllText(string strFilePath)
    {
        SaveFileTool.LoadAssetPath(strFilePath);
        if (Repo.IsLoad)
            Repo.Log("ReadAllText: " + strFilePath);

        return File.ReadAllText(OwnFolders.Readable(GetLocalFilePath(strFilePath)));
    }

    private static IEnumerator ReadText(string path, TextResCallBackHandle done, object? param)
    {
        var address = GetFilePath(path);
        SaveFileTool.LoadAssetPath(path);
        if (Repo.IsLoad)
            Repo.Log($"loadTextAsset: {path} = {address}");

        using var request = OwnFolders.Request(address, LongestText);
        yield return request;

        if (request.Error is null)
        {
            done(request.Text, request.Bytes, param);
            yield break;
        }

        done(null, null, param);
        Repo.LogError($"{path} WWW error:{request.Error} path:{address}");
    }

    private static string FolderPath(string folder, bool usedForWww) =>
        $"{(usedForWww ? ResourceDownloadManager.Instance.LocalUrlPrefix : "")}{folder}/";
}
