/*
 * Guards the layering of the projects by reading the built assemblies instead of the project
 * files. Open gives the metadata of a DLL beside the tests. One test compares the names of the
 * referenced assemblies with a forbidden list; the other traces every Game type that the server
 * uses back to its source folder with RoomOf. Root, the top of the source tree, also serves other
 * tests.
 */
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;

namespace House.Tests;

/// <summary>Who may see whom.</summary>
public class ArrowTests
{
    [Theory]
    [InlineData("Engine", "Engine.Desktop Game Content Server Meridel Raylib-cs Lua")]
    [InlineData("Engine.Desktop", "Game Content Server Meridel Lua")]
    [InlineData("Game", "Engine.Desktop Content Server Meridel Raylib-cs")]
    [InlineData("Server", "Engine.Desktop Content Meridel Raylib-cs")]
    public void A_project_does_not_see_what_stands_above_it(string project, string forbidden)
    {
        // The reader looks into memory that the file owns, and the query below runs only when it
        // is asserted, so the file must stay open until the end of the method.
        using var file = Open(project, out var code);
        var seen = code.AssemblyReferences.Select(r => code.GetString(code.GetAssemblyReference(r).Name));

        Assert.Empty(seen.Intersect(forbidden.Split(' ')));
    }

    [Fact]
    public void The_server_takes_only_messages_tables_and_their_tools_from_the_game()
    {
        string[] rooms = ["net", "data", "app/log", "battle"];
        string[] tools = ["LzmaCompression", "SafePath"]; // of replay files
        using var file = Open("Server", out var code);

        // A nested type has its outer type as scope, not an assembly, so the check of the kind
        // must come before the cast. Generic names carry their number of parameters, as in
        // "List`1", and are cut at the backtick to match the source.
        var others =
            from handle in code.TypeReferences
            let type = code.GetTypeReference(handle)
            where type.ResolutionScope.Kind == HandleKind.AssemblyReference
                && code.GetString(code.GetAssemblyReference((AssemblyReferenceHandle)type.ResolutionScope).Name) == "Game"
            let name = code.GetString(type.Name).Split('`')[0]
            let room = RoomOf(name)
            where !tools.Contains(name) && !rooms.Any(r => room.StartsWith(r, StringComparison.Ordinal))
            select $"{name} ({room})";

        Assert.Empty(others);
    }

    private static PEReader Open(string project, out MetadataReader code)
    {
        var file = new PEReader(File.OpenRead(Path.Combine(AppContext.BaseDirectory, project + ".dll")));
        code = file.GetMetadataReader();
        return file;
    }

    // The folder below src/Game whose file declares the type.
    private static string RoomOf(string type)
    {
        // The search goes by simple name and takes the first file that declares it; a name
        // declared nowhere throws and fails the test.
        var game = Path.Combine(Root, "src", "Game");
        var declares = new System.Text.RegularExpressions.Regex($@"\b(class|struct|enum|interface|record|delegate \S+) {type}\b");
        var file = Directory.EnumerateFiles(game, "*.cs", SearchOption.AllDirectories).First(f => declares.IsMatch(File.ReadAllText(f)));
        return Path.GetRelativePath(game, Path.GetDirectoryName(file)!).Replace('\\', '/');
    }

    internal static string Root { get; } =
        Assembly.GetExecutingAssembly().GetCustomAttributes<AssemblyMetadataAttribute>().Single(a => a.Key == "Root").Value!;
}
