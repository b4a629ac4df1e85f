namespace Meridel;

/// <summary>The text of every script module. The resource loader fills it before the scripts start.</summary>
[NoOverrides]
internal static class LuaModules
{
    /// <summary>By lower-case dotted name, in the order in which they were added.</summary>
    public static OrderedDictionary<string, byte[]> All { get; } = [];
}
