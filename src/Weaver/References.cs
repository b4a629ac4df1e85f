/*
 * Finds assemblies for Cecil by their simple name among the given paths, reads each at its first
 * use and keeps it until Dispose, so that later lookups get the same definition.
 */
using Mono.Cecil;

namespace Weaver;

/// <summary>The assemblies that the compiler was given.</summary>
internal sealed class References : IAssemblyResolver
{
    private readonly Dictionary<string, string> _paths = [];
    private readonly Dictionary<string, AssemblyDefinition> _read = [];

    public References(string[] paths)
    {
        // Of two paths with the same file name the later one counts.
        foreach (var path in paths)
            _paths[Path.GetFileNameWithoutExtension(path)] = path;
    }

    public AssemblyDefinition Resolve(AssemblyNameReference name) => Resolve(name, new ReaderParameters { AssemblyResolver = this });

    public AssemblyDefinition Resolve(AssemblyNameReference name, ReaderParameters parameters)
    {
        // Version and key of the reference are not compared.
        if (!_read.TryGetValue(name.Name, out var assembly))
        {
            var path = _paths.GetValueOrDefault(name.Name) ?? throw new AssemblyResolutionException(name);
            _read[name.Name] = assembly = AssemblyDefinition.ReadAssembly(path, parameters);
        }

        return assembly;
    }

    public void Dispose()
    {
        foreach (var assembly in _read.Values)
            assembly.Dispose();
    }
}
