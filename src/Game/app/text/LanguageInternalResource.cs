namespace Meridel;

/// <summary>Hands the first screens their texts. Created before any of their labels.</summary>
public sealed class LanguageInternalResource : Component
{
    public RawAsset? m_InternalLanguage;

    protected override void OnCreated()
    {
        if (m_InternalLanguage is not { Bytes.Length: > 0 } table)
        {
            Repo.LogError("Can not load internal language resource!");
            return;
        }

        LanguageInternal.InitData(table.Bytes);
        Language.ReadLanguageSetting();
    }
}
