namespace Meridel;

// The bar above the unit, with its numbers and icons.
public abstract partial class Agent
{
    private const float LeastHeal = 0.00001f;

    private UIHUD? _hud;
    private Node? _defaultHudLocator, _customHudLocator;

    /// <summary>None until it is built, and from the death on.</summary>
    public UIHUD? HUD => _hud;

    public Node? DefaultHudLocator => _defaultHudLocator ??= FindLocator(UIHUDManager.Instance.DefaultLocatorName);
    public Node? CustomHudLocator => _customHudLocator ??= FindLocator(UIHUDManager.Instance.CustomLocatorName);

    private Node? FindLocator(string? name) => string.IsNullOrEmpty(name) ? null : Node.Find(name);

    private void InitializeHUD()
    {
        if (_hud is not null)
            return;

        var life = Life;
        UIHUDManager.Instance.CreateAgentHUD(this, (built, _, _) => OnHudBuilt(built as UIHUD, life));
    }

    private void OnHudBuilt(UIHUD? hud, int life)
    {
        if (life != Life || _isReleased)
        {
            // Too late. The manager takes a bar back only from a unit, so this one holds it for the call.
            var current = _hud;
            _hud = hud;
            ReturnHud();
            _hud = current;
            return;
        }

        _hud = hud;
        if (_isBorned)
            ShowHp();

        // A birth skill puts its state on before the bar is asked for.
        foreach (var state in _heldStates)
            hud?.SetStateEffect(state, true);
    }

    private void ReturnHud()
    {
        UIHUDManager.Instance.ReturnAgentHUDFromPool(this);
        _hud = null;
    }

    private void ShowHp() => _hud?.SetHp(HP / _attributeEffect.MaxHealth);

    private void ShowHpChange(float change)
    {
        ShowHp();
        if (change > LeastHeal)
            _hud?.AddFloatText(UIHUDFloatType.BeHeal, (int)change);
        else
            _hud?.AddFloatText(UIHUDFloatType.BeHit, (int)-change);
    }
}
