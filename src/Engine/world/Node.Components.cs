using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Engine;

public sealed partial class Node
{
    private static readonly List<Component> NoComponents = [];

    private List<Component> _components = NoComponents;

    /// <summary>All components, running or not, in order of creation.</summary>
    internal List<Component> Components => _components;

    /// <summary>It has, or had, a component that wants to know what solid things touch it.</summary>
    internal bool HearsCollisions { get; private set; }

    /// <summary>It has, or had, a canvas. Others need not look through its components for one.</summary>
    internal bool HasCanvas { get; private set; }

    public T Add<T>() where T : Component, new() => (T)Attach(Make(typeof(T)));

    public Component? Add(string typeName)
    {
        if (TypeNames.Find(typeName) is not { IsAbstract: false } type || !type.IsSubclassOf(typeof(Component)))
        {
            EngineLog.Write(LogKind.Error, $"{Name} gets no {typeName}: there is no such component");
            return null;
        }

        return Attach(Make(type));
    }

    /// <summary>The first that is a T; T may be an interface.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)] // where T is known, the test is one comparison
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
        {
            if (component is T found)
                return found;
        }

        return null;
    }

    public Component? Get(string typeName)
    {
        var type = TypeNames.Find(typeName);
        foreach (var component in _components)
        {
            if (type is not null && type.IsInstanceOfType(component))
                return component;
        }

        return null;
    }

    public void GetAll<T>(List<T> into) where T : class
    {
        foreach (var component in _components)
        {
            if (component is T found)
                into.Add(found);
        }
    }

    /// <summary>Depth first, this node first; T may be Node.</summary>
    public T? GetBelow<T>(bool inactive = false) where T : class
    {
        if (!inactive && !LooksActive)
            return null;

        if ((this as T ?? Get<T>()) is { } found)
            return found;

        foreach (var child in _children)
        {
            if (child.GetBelow<T>(inactive) is { } below)
                return below;
        }

        return null;
    }

    public void GetAllBelow<T>(List<T> into, bool inactive = false) where T : class
    {
        if (!inactive && !LooksActive)
            return;

        if (this is T node)
            into.Add(node);

        GetAll(into);
        foreach (var child in _children)
            child.GetAllBelow(into, inactive);
    }

    /// <summary>On this node or the nearest above.</summary>
    public T? GetAbove<T>() where T : class
    {
        for (var node = this; node is not null; node = node.Parent)
        {
            if (node.Get<T>() is { } found)
                return found;
        }

        return null;
    }

    // For scripts, which cannot name a type otherwise.

    public Component? GetAbove(string typeName) => Get(typeName) ?? Parent?.GetAbove(typeName);

    public Component? GetBelow(string typeName, bool inactive = false)
    {
        if (!inactive && !LooksActive)
            return null;

        var found = Get(typeName);
        for (var i = 0; found is null && i < _children.Count; i++)
            found = _children[i].GetBelow(typeName, inactive);

        return found;
    }

    /// <summary>Adds a component to a template.</summary>
    internal Component AddDormant(Type type) => Attach(Make(type));

    internal void Remove(Component component)
    {
        _components.Remove(component);
        NoteChange();
    }

    // Templates are never active; in them the switches alone count.
    private bool LooksActive => IsTemplate ? _active : ActiveInTree;

    private static Component Make(Type type)
    {
        // What went wrong in a constructor is of interest, not that it was called by reflection.
        try
        {
            return (Component)Activator.CreateInstance(type, nonPublic: true)!;
        }
        catch (TargetInvocationException e) when (e.InnerException is { } reason)
        {
            ExceptionDispatchInfo.Throw(reason);
            throw;
        }
    }

    private Component Attach(Component component)
    {
        if (_components == NoComponents)
            _components = [];

        component.Node = this;
        _components.Add(component);
        HearsCollisions |= component is ICollisions;
        HasCanvas |= component is Canvas;
        NoteChange();
        if (IsDestroyed)
            component.DestroyNow(); // what is put on something destroyed shares its fate

        component.TellCreated();
        component.TellEnabled();
        return component;
    }
}
