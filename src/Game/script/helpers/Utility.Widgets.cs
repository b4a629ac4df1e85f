namespace Meridel;

// What scripts do with the elements of a panel.
public static partial class Utility
{
    /// <summary>Swaps the places of two nodes among their siblings.</summary>
    public static void ExchangeChildTransIndex(Node? obj1, Node? obj2)
    {
        if (!obj1.Exists() || !obj2.Exists())
            return;

        var first = obj1!.Index;
        obj1.Index = obj2!.Index;
        obj2.Index = first;
    }

    /// <summary>The least height, whatever the name says.</summary>
    public static void SetLayoutElementFlexibleH(Node? go, float value)
    {
        if (go.OrNull()?.Get<LayoutItem>() is { } item)
            item.Min.Y = value;
    }

    public static void RefreshLayoutGroup(Node? go) => go.OrNull()?.Get<UiRect>()?.LayOutNow();

    /// <summary>The middle of an element, as another one sees it. Nodes or any of their components.</summary>
    public static Vector3 GetPostionInParent(EngineObject target, EngineObject parentObj) =>
        NodeOf(parentObj)!.ToLocal(Clear_Pivot_Offset(NodeOf(target)!.Get<UiRect>()!));

    public static void BeginUITweens(Node go)
    {
        foreach (var tween in GetUITweens(go)!)
            tween.Begin();
    }

    public static float GetUITweenTotalTime(Node? obj)
    {
        var longest = 0f;
        foreach (var tween in GetUITweens(obj) ?? [])
            longest = Math.Max(longest, tween.GetDelay() + tween.GetDuration());

        return longest;
    }

    public static float GetUITweenCurveTotalTime(Node? go)
    {
        var longest = 0f;
        foreach (var curve in GetComponents<UITweenCurve>(go) ?? [])
            longest = Math.Max(longest, curve.delayTime + curve.totalTime);

        return longest;
    }

    public static void SetOpenPanel(Node? obj, bool isShow) => obj.OrNull()?.Get<SetOpenPanel>()?.ShowPanel(isShow);

    public static void SetTextArabicEnable(Node? obj, bool isEnable) => obj.OrNull()?.Get<ArabicText>()?.Enabled = isEnable;

    public static void SetLightsDisInChild(Node go, bool isShow) => SwitchAll<Light>(go, isShow);

    public static void SetParticleSystemsDisInChild(Node go, bool isShow) => SwitchAll<Emitter>(go, isShow);

    private static Vector3 Clear_Pivot_Offset(UiRect rect)
    {
        var area = rect.Area;
        return rect.Node.ToWorld(new(area.X + area.Width / 2, area.Y + area.Height / 2, 0));
    }

    // The nodes of such components; those that are inactive already are not found.
    private static void SwitchAll<T>(Node go, bool isShow) where T : Component
    {
        var found = new List<T>();
        go.GetAllBelow(found);
        foreach (var component in found)
            component.Node.Active = isShow;
    }
}
