/*
 * Looks up nodes and components and answers null for what is missing, so that callers can chain or
 * test the result. The typed Find methods go through the private Find, which asks FindGO for the
 * node and then the node for its component. The typed Get methods for one component take the same
 * way without a name and so end at the node itself. GetChildCount and GetChild also accept a
 * component, which NodeOf turns into its node. GetPathName and transformName go the other way and
 * climb the parents to write a node's path as text.
 */
namespace Meridel;

// Nodes and components by path ("A/B" below a node, which an empty path names itself). What is not there is null.
public static partial class Utility
{
    /// <summary>
    /// A null name counts as the empty path and gives the node itself, not null. The Get methods
    /// without a name rest on this.
    /// </summary>
    public static Node? FindGO(Node? go, string? name) => go.OrNull()?.Find(name ?? "");

    public static Button? FindUIButton(Node? go, string? name) => Find<Button>(go, name);
    public static Label? FindUIText(Node? go, string? name) => Find<Label>(go, name);
    public static UILabel? FindUILabel(Node? go, string? name) => Find<UILabel>(go, name);
    public static Slider? FindUISlider(Node? go, string? name) => Find<Slider>(go, name);
    public static Toggle? FindUIToggle(Node? go, string? name) => Find<Toggle>(go, name);
    public static GridLayout? FindUIGrid(Node? go, string? name) => Find<GridLayout>(go, name);
    public static Picture? FindUISprite(Node? go, string? name) => Find<Picture>(go, name);
    public static UIImage? FindUIImage(Node? go, string? name) => Find<UIImage>(go, name);
    public static TextInput? FindUIInput(Node? go, string? name) => Find<TextInput>(go, name);
    public static ScrollBar? FindUIScrollBar(Node? go, string? name) => Find<ScrollBar>(go, name);
    public static ScrollView? FindUIScrollView(Node? go, string? name) => Find<ScrollView>(go, name);
    public static Node? FindUITransform(Node? go, string? name) => FindGO(go, name);
    public static Camera? FindCamera(Node? go, string? name) => Find<Camera>(go, name);
    public static Picture? FindRawImage(Node? go, string? name) => Find<Picture>(go, name);
    public static UiRect? FindUIRectTransform(Node? go, string? name) => Find<UiRect>(go, name);
    public static Canvas? FindUICanvas(Node? go, string? name) => Find<Canvas>(go, name);
    /// <summary>
    /// The component is chosen by the text of its type name, so the result is the base type and the
    /// caller has to cast.
    /// </summary>
    public static Component? FindComponent(Node? go, string? name, string typeName) => FindGO(go, name)?.Get(typeName);

    public static Button? GetUIButton(Node? go) => Find<Button>(go);
    public static Label? GetUIText(Node? go) => Find<Label>(go);
    public static UILabel? GetUILabel(Node? go) => Find<UILabel>(go);
    public static Slider? GetUISlider(Node? go) => Find<Slider>(go);
    public static Toggle? GetUIToggle(Node? go) => Find<Toggle>(go);
    public static GridLayout? GetUIGrid(Node? go) => Find<GridLayout>(go);
    public static Picture? GetUISprite(Node? go) => Find<Picture>(go);
    public static UIImage? GetUIImage(Node? go) => Find<UIImage>(go);
    public static TextInput? GetUIInput(Node? go) => Find<TextInput>(go);
    public static ScrollBar? GetUIScrollBar(Node? go) => Find<ScrollBar>(go);
    public static ScrollView? GetUIScrollView(Node? go) => Find<ScrollView>(go);
    public static Node? GetUITransform(Node? go) => go.OrNull();
    public static UiRect? GetUIRectTransform(Node? go) => Find<UiRect>(go);
    public static Canvas? GetUICanvas(Node? go) => Find<Canvas>(go);
    public static List<UITween>? GetUITweens(Node? go) => GetComponents<UITween>(go);

    /// <summary>The name is not used.</summary>
    public static Component? GetComponent(Node? go, string? name, string typeName) => go.OrNull()?.Get(typeName);

    public static Node? FindCanvas() => Scenes.First<Canvas>()?.Node;

    /// <summary>
    /// A missing object counts as one without children, so loops up to this number simply do not
    /// run.
    /// </summary>
    public static int GetChildCount(EngineObject? go) => NodeOf(go)?.ChildCount ?? 0;

    public static Node? GetChild(EngineObject? go, int index) => NodeOf(go)?.Child(index);

    /// <summary>
    /// Unlike FindGO, a null name finds nothing here; an empty one still means the node itself.
    /// </summary>
    public static Node? GetChildByName(Node? go, string? szName) => szName is null ? null : go.OrNull()?.Find(szName);

    /// <summary>The path from below the one to the other.</summary>
    public static string GetPathName(Node t, Node? baseT)
    {
        // Ends the climb at the base or at a root, so the name of neither gets into the path.
        if (t == baseT || t.Parent is null)
            return "";

        // For nodes A/B/C and the base A, C gives "B/C": the call for B stops at once, because its
        // parent is the base. If the base is null or not above the node, the climb ends at the
        // root and the result begins with a slash, "/B/C".
        return t.Parent == baseT ? t.Name : $"{GetPathName(t.Parent, baseT)}/{t.Name}";
    }

    /// <summary>With the two nodes above it.</summary>
    public static string transformName(Node node) => node.Parent switch
    {
        null => node.Name,
        { Parent: null } parent => $"{parent.Name}/{node.Name}",
        { Parent: var top } parent => $"{top.Name}/{parent.Name}/{node.Name}",
    };

    public static string objectName(Node go) => transformName(go);

    private static T? Find<T>(Node? go, string? name = null) where T : class => FindGO(go, name)?.Get<T>();

    /// <summary>
    /// Null means that the node is missing, an empty list that it has no such component. Callers
    /// that loop have to cover the null.
    /// </summary>
    private static List<T>? GetComponents<T>(Node? go) where T : class
    {
        if (!go.Exists())
            return null;

        var found = new List<T>();
        go!.GetAll(found);
        return found;
    }

    /// <summary>
    /// Scripts may pass a node or any of its components. Anything else, null included, becomes
    /// null, which GetChildCount turns into 0 and GetChild passes on.
    /// </summary>
    private static Node? NodeOf(EngineObject? o) => o.OrNull() switch
    {
        Node node => node,
        Component component => component.Node,
        _ => null,
    };
}
