namespace Meridel;

public enum UIHUDFloatType { BeHit, CriticalBeHit, BeHeal, GainExp, Count }

/// <summary>
/// Hangs on a unit and shows nothing itself. Bar, numbers and icons are pieces on the HUD canvas, each made when it is
/// first needed.
/// </summary>
public sealed class UIHUD : Component
{
    public HUDProperty? PropertyFloatBeHit, PropertyFloatCriticalBeHit, PropertyFloatBeHeal, PropertyGainExp;
    public HUDProperty? PropertyFix, PropertyStateEffect;

    /// <summary>Shows numbers.</summary>
    public bool isShowHud;

    private readonly HUDProperty?[] floatPropp = new HUDProperty?[(int)UIHUDFloatType.Count];

    public Agent? Agent { get; set; }

    /// <summary>By <see cref="UIHUDFloatType"/>; only those on show.</summary>
    public UIHUDFloat?[] HUDFloat { get; } = new UIHUDFloat?[(int)UIHUDFloatType.Count];

    public UIHUDFix? HUDFix { get; private set; }

    public UIHUDStateEffect? HUDStateEffect { get; private set; }

    public bool IsShowHud { get => isShowHud || IsUseHud.isShowHud; set => isShowHud = value; }

    protected override void OnDestroyed() => DestroyUIObject();

    /// <summary>Makes it ready for a unit.</summary>
    public void CreateUIObject()
    {
        floatPropp[(int)UIHUDFloatType.BeHit] = PropertyFloatBeHit;
        floatPropp[(int)UIHUDFloatType.CriticalBeHit] = PropertyFloatCriticalBeHit;
        floatPropp[(int)UIHUDFloatType.BeHeal] = PropertyFloatBeHeal;
        floatPropp[(int)UIHUDFloatType.GainExp] = PropertyGainExp;
    }

    /// <summary>Gives all pieces back.</summary>
    public void DestroyUIObject()
    {
        foreach (var channel in HUDFloat)
            GiveBack(channel);

        GiveBack(HUDFix);
        GiveBack(HUDStateEffect);
        Array.Clear(HUDFloat);
        HUDFix = null;
        HUDStateEffect = null;
    }

    /// <summary>All but the row of icons.</summary>
    public void CopyHUDProperty(UIHUD sourceUIHUD)
    {
        PropertyFloatBeHit = sourceUIHUD.PropertyFloatBeHit;
        PropertyFloatCriticalBeHit = sourceUIHUD.PropertyFloatCriticalBeHit;
        PropertyFloatBeHeal = sourceUIHUD.PropertyFloatBeHeal;
        PropertyFix = sourceUIHUD.PropertyFix;
        PropertyGainExp = sourceUIHUD.PropertyGainExp;
    }

    public void CreateHUDFix()
    {
        if (HUDFix.Exists())
            return;

        HUDFix = Create<UIHUDFix>(PropertyFix);
        HUDFix?.IsFirstAttacked = false;
    }

    public void CreateHUDStateEffect() => HUDStateEffect = HUDStateEffect.OrNull() ?? Create<UIHUDStateEffect>(PropertyStateEffect);

    /// <param name="hp">Share of the unit's health; 1 = full.</param>
    public void SetHp(float hp)
    {
        CreateHUDFix();
        if (HUDFix is not { } bar || Agent is not { } unit)
            return;

        bar.SetHp(hp);
        if (unit.IsStockadeType())
        {
            bar.SetHpText(unit.HP, unit.MaxHP);
            bar.ShowBase(bar.IsFirstAttacked);
            return;
        }

        bar.SetLifeCycle(unit.LifeTime, unit.Unit is { IsSynCreate: true } restored ? restored.Age : 0);
        bar.SetTechLevel(unit.TechLevel);
        ShowInfo(bar.IsFirstAttacked || unit.LifeTime > 0);
    }

    public void AddFloatText(UIHUDFloatType textType, float value) => Channel(textType)?.Add(value);

    public void AddFloatText(UIHUDFloatType textType, int value) => Channel(textType)?.Add(value);

    /// <summary>What is no number shows as its text.</summary>
    public void AddFloatText(UIHUDFloatType textType, object? value) => Channel(textType)?.Add(value);

    /// <summary>Shows or takes away the icon of a status, if it has one.</summary>
    public void SetStateEffect(int nBuffId, bool IsAdd)
    {
        if (UIHUDStateEffect.IconOf(nBuffId) is null)
            return;

        CreateHUDStateEffect();
        if (IsAdd)
            HUDStateEffect?.Add(nBuffId, Agent);
        else
            HUDStateEffect?.Delete(nBuffId);
    }

    public void Show() => HUDFix?.Node.Active = true;

    public void ShowInfo() => ShowInfo(true);

    public void HideInfo() => ShowInfo(false);

    /// <summary>Few units are hit at a time, so they share the channels and the texts in them.</summary>
    internal void Return(UIHUDFloat channel)
    {
        HUDFloat.AsSpan().Replace(channel, null, comparer: null);
        GiveBack(channel);
    }

    // The second child of the bar.
    private void ShowInfo(bool isShown)
    {
        if (HUDFix?.Node is { ChildCount: > 1 } bar)
            bar.Child(1).Active = isShown;
    }

    private UIHUDFloat? Channel(UIHUDFloatType type)
    {
        if (type is < 0 or >= UIHUDFloatType.Count || !IsShowHud)
            return null;

        ref var channel = ref HUDFloat[(int)type];
        channel = channel.OrNull() ?? Create<UIHUDFloat>(floatPropp[(int)type]);
        channel?.Owner = this;
        channel?.Node.Active = true;
        return channel;
    }

    // A HUD that has lost its unit must not take pieces: nobody would give them back.
    private T? Create<T>(HUDProperty? property) where T : class =>
        property is null || Agent is null ? null : UIHUDManager.CreateHUD<T>(this, property.Template, property.Position);

    private static void GiveBack(Component? piece)
    {
        if (piece is not null)
            RootUIHUD.Instance?.ResetHUDPool(piece.Node, piece.Name);
    }

    public sealed class HUDProperty
    {
        public Node? Template;
        /// <summary>Only its height counts, in metres above the HUD.</summary>
        public Vector3 Position;
    }
}
