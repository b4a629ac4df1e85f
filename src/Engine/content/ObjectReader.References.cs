/*
 * Turns the text of a reference into the asset, node, component or sound bus it names. ReadValue
 * calls ReadReference while members are filled, which Fill does only after the whole tree is
 * built, so a reference may name a node further down the file. _root or _scene must be set by
 * then, as FindNode starts there.
 */
namespace Engine;

internal sealed partial class ObjectReader
{
    /// <summary>A leading "/" marks an asset. Any other text leads to a node of this file, "A/B", or a component, "A/B:Button".</summary>
    private object? ReadReference(string text, Type type, Place place)
    {
        if (text.StartsWith('/'))
            return FindAsset(text, type, place);

        if (type == typeof(SoundBus))
            return SoundBus.Named(text);

        // "A/B:Button" splits into "A/B" and "Button"; with no colon, or more than one, the whole
        // text is the path.
        var (path, typeName) = text.Split(':') is [var before, var after] ? (before, after) : (text, "");
        if (FindNode(path) is not { } node)
        {
            Complain(place, $"there is no node \"{path}\" in this file");
            return null;
        }

        if (typeName.Length == 0 && type.IsInstanceOfType(node))
            return node;

        foreach (var component in node.Components)
        {
            if (type.IsInstanceOfType(component) && (typeName.Length == 0 || component.GetType().Name == typeName))
                return component;
        }

        Complain(place, $"node \"{path}\" has no {(typeName.Length == 0 ? type.Name : typeName)}");
        return null;
    }

    private object? FindAsset(string path, Type type, Place place)
    {
        // Components are not looked up as assets themselves: the template's node is fetched, then
        // searched for the first component that fits.
        var isComponent = type.IsAssignableTo(typeof(Component));
        var asset = assets.Find(path, isComponent ? typeof(Node) : type);
        if (asset is null)
        {
            Complain(place, $"there is no {type.Name} \"{path}\"");
            return StandIn.For(type);
        }

        if (!isComponent)
            return asset;

        foreach (var component in ((Node)asset).Components)
        {
            if (type.IsInstanceOfType(component))
                return component;
        }

        Complain(place, $"template \"{path}\" has no {type.Name}");
        return null;
    }

    private Node? FindNode(string path)
    {
        if (_scene is null)
            return path == "." ? _root : _root!.Find(path);

        // A scene has many roots, the first part of the path names one.
        var (first, rest) = path.Split('/', 2) is [var head, var tail] ? (head, tail) : (path, "");
        foreach (var root in _scene)
        {
            // A root of the right name that lacks the rest does not end the search, as several
            // roots may share a name.
            if (root.Name == first && (rest.Length == 0 ? root : root.Find(rest)) is { } found)
                return found;
        }

        return null;
    }
}
