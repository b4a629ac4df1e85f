namespace Meridel;

/// <summary>Changes the language while the game runs.</summary>
public sealed class LanguageChangeClass
{
    /// <summary>Texts and fonts of this language are there.</summary>
    public event Action<int>? LanguageChangeEvent;

    public static LanguageChangeClass Instance { get; } = new();

    /// <summary>Nothing to do: the start has loaded texts and fonts already.</summary>
    public void StartUp() { }

    public void LanguageChange(int languageCode)
    {
        if (languageCode == Language.LanguageType)
            return;

        Language.LanguageChange(languageCode);
        Language.ReloadLanguage();
        ResourceBundleManager.Instance.ReloadFontResource();
        LanguageChangeEvent?.Invoke(languageCode);
        Assets.ReleaseUnused();
    }
}
