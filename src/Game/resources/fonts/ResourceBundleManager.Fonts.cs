/*
 * Fills the four font slots of ResourceFontManager from bundles that are opened synchronously.
 * TryStartup first reads the setting, which names the fonts of each language, and then the fonts
 * themselves, which are chosen by those names. A change of language needs only the second step: it
 * empties the slots, closes the old font bundles and loads the new ones into the table of bundles
 * that this class shares with its other loads.
 */
namespace Meridel;

// Fonts are read at once, at the start and whenever the player changes the language: no label can wait for them.
public sealed partial class ResourceBundleManager
{
    public const string STR_RESOURCE_FONT = "font/game/";
    public const string STR_RESOURCE_FONT_SETTING = "fontsetting";

    /// <summary>Reads which fonts each language has.</summary>
    public void ReloadFontSetting()
    {
        var file = GetPlatformFolder(FontBundle(STR_RESOURCE_FONT_SETTING));
        SaveFileTool.LoadAssetPath(file);
        if (OpenNow(file) is not { } bundle)
        {
            // The names read earlier stay in force, as only a successful load replaces them.
            Repo.LogError("Can not load font setting resource: " + file);
            return;
        }

        if (bundle.Load(STR_RESOURCE_FONT_SETTING, typeof(FontSetting)) is FontSetting setting)
            ResourceFontManager.Instance.InitializeFontSetting(setting);
        else
            Repo.LogError("Can not load font setting data from ab resource!");

        bundle.Close();
    }

    /// <summary>Changes to the fonts of the current language.</summary>
    public void ReloadFontResource()
    {
        var fonts = ResourceFontManager.Instance;
        // The slots must be empty before the loads below, because AddFontByType refuses a filled
        // one.
        fonts.ReleaseFont();
        CloseFonts();

        var names = fonts.GetFontSettingByLanguageTypeCode(Language.LanguageType) ?? fonts.DefaultFontSetting;
        if (names is null)
        {
            Repo.LogError($"No fonts are named for language {Language.LanguageType}");
            return;
        }

        LoadFont(ResourceFontManager.FontType.NO1, names.m_Font_NO1);
        LoadFont(ResourceFontManager.FontType.NO2, names.m_Font_NO2);
        LoadFont(ResourceFontManager.FontType.NO3, names.m_Font_NO3);
        LoadFont(ResourceFontManager.FontType.NO4, names.m_Font_NO4);
    }

    /// <summary>
    /// "Font_1" becomes "font/game/font_1" plus the common ending. Only the bundle's name is in
    /// small letters; the font inside is asked for as the setting spells it.
    /// </summary>
    private static string FontBundle(string font) => $"{STR_RESOURCE_FONT}{font.ToLowerInvariant()}{STR_RESOURCE_POSTNAME}";

    private void CloseFonts()
    {
        foreach (var bundle in _loadedAssetBundles.Values)
        {
            // The setting's own bundle, "fontsetting", has no underscore and does not match.
            if (bundle.IsOpen && bundle.Name.Contains("font_"))
                Close(bundle, "Directly unload asset bundle: ");
        }
    }

    private void LoadFont(ResourceFontManager.FontType slot, string font)
    {
        var name = FontBundle(font);
        SaveFileTool.LoadAssetPath(name);
        if (Repo.IsLoad)
            Repo.Log("Load Font: " + name);

        // One font may serve several slots.
        if (!_loadedAssetBundles.TryGetValue(name, out var bundle))
            bundle = new LoadedAssetBundle(name);

        // When two slots name the same font, the second finds the bundle of the first in the table
        // and does not open the file again.
        bundle.AssetBundle ??= OpenNow(GetPlatformFolder(name));
        if (!bundle.IsOpen)
        {
            Repo.LogError("Can not load font resource: " + name);
            return;
        }

        bundle.CurrentLifeMode = LifeMode.PersistentLife;
        // Entered only once it is open, so a font whose file is missing adds no entry to the
        // table.
        _loadedAssetBundles[name] = bundle;
        if (bundle.AssetBundle?.Load(font, typeof(Font)) is Font loaded)
            ResourceFontManager.Instance.AddFontByType(slot, loaded);
        else
            Repo.LogError("Can not load font resource from ab: " + name);
    }
}
