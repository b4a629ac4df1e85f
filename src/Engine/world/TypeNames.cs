namespace Engine;

/// <summary>Classes that files and scripts name, from the engine and the assemblies in WorldOptions.</summary>
internal static class TypeNames
{
    public static Type? Find(string name) => throw null!;
}
