using System.Reflection;

namespace Meridel;

/// <summary>
/// Calls methods by name. Templates are downloaded, so they reach no more than what is meant to be called this way.
/// </summary>
public static class DelegateEventEditor
{
    private static readonly Dictionary<(Type, string), MethodInvoker?> Known = [];

    /// <summary>All methods of a node's components that a template may name.</summary>
    public static List<EventCallBackClass> GetMethods(Node target)
    {
        var components = new List<Component>();
        target.GetAll(components);

        var methods = new List<EventCallBackClass>();
        foreach (var component in components)
        {
            foreach (var method in component.GetType().GetMethods(BindingFlags.Public | BindingFlags.Instance))
            {
                if (IsOffered(method))
                    methods.Add(new EventCallBackClass { behaviour = component, eventName = method.Name });
            }
        }

        return methods;
    }

    /// <summary>Runs them in order. One that cannot be called does not keep the others waiting.</summary>
    internal static void Call(List<EventCallBackClass> list)
    {
        for (var i = 0; i < list.Count; i++)
        {
            if (list[i].behaviour.OrNull() is { } component)
                Call(component, list[i].eventName);
        }
    }

    private static void Call(Component component, string name)
    {
        var key = (component.GetType(), name);
        if (!Known.TryGetValue(key, out var method))
            Known[key] = method = Find(component, name[(name.LastIndexOf('/') + 1)..]);

        try
        {
            method?.Invoke(component);
        }
        catch (Exception e)
        {
            Repo.LogException(e);
        }
    }

    private static MethodInvoker? Find(Component component, string name)
    {
        var method = component.GetType().GetMethod(name, BindingFlags.Public | BindingFlags.Instance, []);
        if (method is not null && IsOffered(method))
            return MethodInvoker.Create(method);

        Repo.LogError($"{Utility.objectName(component.Node)} names {component.GetType().Name}.{name}, which cannot be called");
        return null;
    }

    private static bool IsOffered(MethodInfo method) =>
        method.ReturnType == typeof(void) && !method.ContainsGenericParameters && method.GetParameters().Length == 0
        && method.GetBaseDefinition().DeclaringType is var owner && owner != typeof(Component) && owner != typeof(EngineObject)
        && !method.Name.StartsWith("set_") && !method.Name.StartsWith("Get");
}
