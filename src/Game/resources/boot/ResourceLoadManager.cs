/*
 * Keeps animations, bullets, stages and stage areas in four dictionaries, which the private
 * loaders fill and the Get methods search. The loaders run as steps of LoadInternal. Each gives
 * StartPack.Read a callback that receives an asset with its short name and stores it. Until its
 * loader has run, and for an unknown name, a Get method returns null.
 */
using System.Collections;

namespace Meridel;

/// <summary>Brings scripts, tables and records into memory before the first scene, and hands them out by name.</summary>
public sealed partial class ResourceLoadManager
{
    /// <summary>
    /// StartPack hands over names in lower case, while callers may ask in any case: "Hero_Run"
    /// finds "hero_run".
    /// </summary>
    private readonly Dictionary<string, AnimExtension> animationList = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, BulletLib> bulletList = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, StageConfigData> stageList = new(StringComparer.OrdinalIgnoreCase);
    private readonly Dictionary<string, StageAreaConfigData> stageAreaList = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// Hands over the method and not its result, so the screen is chosen at the time of each call.
    /// </summary>
    private ResourceLoadManager() => LuaLoadScreen.Current = ScreenOfScripts;

    public static ResourceLoadManager Instance { get; } = new();

    public AnimExtension? GetAnimation(string fileName) => animationList.GetValueOrDefault(fileName);
    public BulletLib? GetBullet(string bulletName) => bulletList.GetValueOrDefault(bulletName);
    public StageConfigData? GetStage(string stageName) => stageList.GetValueOrDefault(stageName);
    public StageAreaConfigData? GetStageArea(string stageAreaName) => stageAreaList.GetValueOrDefault(stageAreaName);

    // The names of assets, from their paths in a start pack; null when one is too short.
    public string? GetLuaModuleName(string assetName) => StartPack.Lua.NameOf(assetName);
    public string? GetAnimationName(string assetName) => StartPack.Animation.NameOf(assetName);
    public string? GetBulletName(string assetName) => StartPack.Bullet.NameOf(assetName);
    public string? GetStageName(string assetName) => StartPack.Stage.NameOf(assetName);
    public string? GetStageAreaName(string assetName) => StartPack.StageArea.NameOf(assetName);
    public string? GetExcelName(string assetName) => StartPack.Excel.NameOf(assetName);

    private IEnumerator LoadAnimation() => StartPack.Animation.Read<AnimExtension>((name, animation) =>
    {
        // Comes before the storing: if it throws, StartPack logs that, the name stays absent and
        // the next asset follows.
        animation.MakeRuntimeObjects();
        animationList[name] = animation;
        return true;
    });

    /// <summary>
    /// Without a show argument Read does not pause between assets, so once the bundle is open all
    /// of them are taken in one go.
    /// </summary>
    private IEnumerator LoadBullet() => StartPack.Bullet.Read<BulletLib>((name, bullet) =>
    {
        // A later load replaces an entry of the same name instead of throwing; names that the new
        // pack lacks stay.
        bulletList[name] = bullet;
        return true;
    });

    private IEnumerator LoadStage() => StartPack.Stage.Read<StageConfigData>((name, stage) =>
    {
        stageList[name] = stage;
        return true;
    });

    private IEnumerator LoadStageArea()
    {
        yield return SetProgressAndWait(53);
        // The last argument returns null, which means a wait of one frame. With 25 areas that
        // happens after indexes 0, 10 and 20, while the bar stays at 53.
        yield return StartPack.StageArea.Read<StageAreaConfigData>(
            (name, area) =>
            {
                area.OptimizeData();
                stageAreaList[name] = area;
                return true;
            },
            every: 10, _ => null);
    }
}
