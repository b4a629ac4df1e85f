namespace Meridel;

[NoOverrides]
public static class LuaTool
{
    /// <summary>A destroyed object is still one: see <see cref="EngineObjectExtention"/>.</summary>
    public static bool IsNull(object? o) => o is null;

    /// <summary>Whether an object or a class has a member of that name. To read one that it lacks is an error.</summary>
    public static bool HasMember(object? o, string name) => o switch
    {
        null => false,
        Type type => ScriptMembers.OfClass(type).Has(name),
        _ => ScriptMembers.OfObject(o.GetType()).Has(name),
    };
}
