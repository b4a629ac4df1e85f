using System.Collections;

namespace Meridel;

/// <summary>
/// A bundle that the start reads whole. Its file is named by the MD5 of a word, and its assets by their paths in the
/// sources, of which the part between prefix and suffix counts.
/// </summary>
/// <param name="Kind">What an asset is called in the log.</param>
internal sealed record StartPack(string Word, string Label, string Kind, string Prefix, string Suffix)
{
    public static readonly StartPack
        Lua = new(Is32BitApple ? "lua32bit" : "lua", "Lua", "lua", "assets/restemp/lua/", "") { Shorten = ModuleName },
        Animation = new("animation", "Anim", "animation", "assets/others/animation/", ".asset"),
        Bullet = new("bullet", "Bullet", "bullet", "assets/others/bullet/", ".asset"),
        Stage = new("stage", "Stage", "stage", "assets/others/stage/", ".asset"),
        StageArea = new("stagearea", "StageArea", "stage", "assets/others/stagearea/", ".asset"),
        Excel = new("excel", "Excel", "excel", "assets/restemp/exceldata/", ".bytes");

    private Func<string, string> Shorten { get; init; } = name => name;

    private static bool Is32BitApple => App.Platform is Platform.Ios or Platform.Mac && !GlobalFun.IsTarget64Bit;

    /// <summary>In lower case; null for one that is too short.</summary>
    public string? NameOf(string asset)
    {
        if (asset.Length >= Prefix.Length + Suffix.Length)
            return Shorten(asset[Prefix.Length..^Suffix.Length].ToLowerInvariant());

        Repo.LogErrorFormat("Invalid {0} asset name, {1}", Kind, asset);
        return null;
    }

    /// <summary>Hands over every asset. One that fails is logged, and the others follow.</summary>
    /// <param name="take">False when the asset is of no use.</param>
    /// <param name="every">After so many assets the screen has its turn.</param>
    /// <param name="show">Takes the share that is done. What it returns is waited for; null is one frame.</param>
    public IEnumerator Read<T>(Func<string, T, bool> take, int every = 1, Func<float, IEnumerator?>? show = null) where T : EngineObject
    {
        var path = ResourceBundleManager.GetFilePath(ResourceBundleManager.GetPlatformFolder(Utility.GetMd5Hash(Word)), usedForWww: false);
        if (Repo.IsLoad)
            Repo.Log($"Load {Label}: {Utility.ABPath(path)}");

        var request = BundleFiles.OpenLater(path);
        yield return request;

        if (request.Finish() is not { } bundle)
        {
            Repo.LogErrorFormat("Load {0} bundle failed, {1}", Kind, request.Error);
            yield break;
        }

        try
        {
            var names = bundle.AssetNames;
            var taken = new HashSet<string>();
            for (var i = 0; i < names.Count; i++)
            {
                Take(bundle, names[i], taken, take);
                if (show is not null && i % every == 0)
                    yield return show((float)i / names.Count);
            }
        }
        finally
        {
            bundle.Close();
        }
    }

    // "game/ui/init.lua.bytes" is the module "game.ui".
    private static string ModuleName(string file)
    {
        var end = file.IndexOf('.');
        var name = (end < 0 ? file : file[..end]).Replace('/', '.');
        return name.EndsWith(".init", StringComparison.Ordinal) ? name[..^".init".Length] : name;
    }

    private void Take<T>(Bundle bundle, string asset, HashSet<string> taken, Func<string, T, bool> take) where T : EngineObject
    {
        try
        {
            if (NameOf(asset) is not { } name)
                return;

            if (!taken.Add(name))
                Repo.LogErrorFormat("Duplicate {0} asset, {1}", Kind, asset);
            else if (bundle.Load(asset, typeof(T)) is not T loaded || !take(name, loaded))
                Repo.LogErrorFormat("Load {0} asset failed, {1}", Kind, asset);
        }
        catch (Exception e)
        {
            Repo.LogException(e);
        }
    }
}
