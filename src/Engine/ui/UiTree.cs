namespace Engine;

/// <summary>All interface elements in the order in which they are drawn.</summary>
internal static class UiTree
{
    private static readonly List<UiLayer> Sorted = [];
    private static readonly List<Canvas> Roots = [];
    private static readonly GrowingArray<UiScope> Scopes = new();
    private static int _seenTree;
    private static bool _areScopesNew;

    /// <summary>The lowest first: those of cameras, then those that lie over everything.</summary>
    public static List<UiLayer> Layers => Sorted;

    public static ref readonly UiScope ScopeOf(UiShape shape) => ref Scopes[shape.Drawn.Scope];

    /// <summary>Takes note of what came, went, or was moved to another place in the tree.</summary>
    public static void Follow()
    {
        if (_seenTree == Node.TreeChanges)
            return;

        _seenTree = Node.TreeChanges;
        _areScopesNew = true;
        foreach (var layer in Sorted)
            layer.Clear();

        Sorted.Clear();
        var countBefore = Scopes.Count;
        Scopes.Count = 0;
        FindRoots();
        foreach (var canvas in Roots)
        {
            Scopes.Add() = new UiScope { Around = -1, Root = canvas };
            Collect(canvas.Node, Begin(canvas), Scopes.Count - 1);
        }

        Scopes.ForgetUpTo(countBefore);
    }

    /// <summary>Brings all meshes up to date.</summary>
    public static void Draw()
    {
        Follow();
        SortLayers();

        var haveScopesChanged = _areScopesNew;
        _areScopesNew = false;
        foreach (ref var scope in Scopes.Span)
            haveScopesChanged |= scope.Update(Scopes.Span);

        // A full glyph atlas begins anew, and what was taken from it before has to be taken again.
        for (var round = 0; round < 3; round++)
        {
            var generation = GlyphAtlas.Generation;
            foreach (var layer in Sorted)
                layer.Update(Scopes.Span, haveScopesChanged);

            if (generation == GlyphAtlas.Generation)
                break;
        }
    }

    public static void Reset()
    {
        Sorted.Clear();
        Roots.Clear();
        Array.Clear(Scopes.Items);
        Scopes.Count = 0;
        _seenTree = 0;
    }

    private static void FindRoots()
    {
        Roots.Clear();
        foreach (var canvas in Canvas.Running)
        {
            if (canvas.Root != canvas)
                continue;

            var place = Roots.Count;
            while (place > 0 && IsBefore(canvas.Node, Roots[place - 1].Node))
                place--;

            Roots.Insert(place, canvas);
        }
    }

    /// <summary>Whether one node comes before another when the tree is read from its top; neither is below the other.</summary>
    private static bool IsBefore(Node node, Node other)
    {
        int depth = Depth(node), otherDepth = Depth(other);
        for (; depth > otherDepth; depth--)
            node = node.Parent!;
        for (; otherDepth > depth; otherDepth--)
            other = other.Parent!;

        while (node.Parent != other.Parent)
            (node, other) = (node.Parent!, other.Parent!);

        return node.Index < other.Index;
    }

    private static int Depth(Node node)
    {
        var depth = 0;
        while (node.Parent is { } parent)
            (node, depth) = (parent, depth + 1);

        return depth;
    }

    private static UiLayer Begin(Canvas canvas)
    {
        canvas.Layer.TreeOrder = Sorted.Count;
        Sorted.Add(canvas.Layer);
        return canvas.Layer;
    }

    private static void Collect(Node node, UiLayer layer, int scope)
    {
        var rect = node.Get<UiRect>();
        rect?.Follow();

        var components = node.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is UiGroup { IsRunning: true } group)
                scope = AddScope(scope, group, null);
            else if (components[i] is Canvas { IsRunning: true, OwnOrder: true } canvas && canvas != layer.Canvas)
                layer = Begin(canvas);
        }

        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is UiShape { IsRunning: true } shape)
                layer.Add(shape, rect, scope);
        }

        // A mask cuts what lies below, not its own picture.
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is AreaMask { IsRunning: true } or PictureMask { IsRunning: true })
                scope = AddScope(scope, null, components[i]);
        }

        for (var i = 0; i < node.ChildCount; i++)
        {
            var child = node.Child(i);
            if (child.ActiveInTree)
                Collect(child, layer, scope);
        }
    }

    private static int AddScope(int around, UiGroup? group, Component? mask)
    {
        var root = Scopes[around].Root;
        Scopes.Add() = new UiScope { Around = around, Root = root, Group = group, Mask = mask };
        return Scopes.Count - 1;
    }

    /// <summary>By what covers what. The order rarely changes, so this mostly just looks.</summary>
    private static void SortLayers()
    {
        foreach (var layer in Sorted)
            layer.TakeOrder();

        for (var i = 1; i < Sorted.Count; i++)
        {
            var layer = Sorted[i];
            var place = i;
            for (; place > 0 && layer.IsBelow(Sorted[place - 1]); place--)
                Sorted[place] = Sorted[place - 1];

            Sorted[place] = layer;
        }
    }
}
