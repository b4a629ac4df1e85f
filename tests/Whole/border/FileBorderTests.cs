/*
 * Runs script snippets in a whole game and checks that the file access they reach stays inside the
 * game's own folders. The constructor lays out one folder outside with a letter in it, and one
 * under the live folder with a file and a link that leads outside. The first test sends in one
 * attempt at a time and compares both folders afterwards; the second shows that similar calls do
 * their work on paths inside. The last one needs no folders: it scans the method bodies of the
 * game's assembly and demands that whoever touches a file also calls OwnFolders.
 */
using System.Diagnostics;
using System.Reflection;

namespace Whole.Tests;

/// <summary>Scripts try to get at a folder of the player's, and at the key of the settings.</summary>
public sealed class FileBorderTests : WholeGame
{
    /// <summary>
    /// Begins with "App:" just as the package's version.assets does, so a reader of such files
    /// finds the start it expects. The whole text is compared after each attempt.
    /// </summary>
    private const string Secret = "App:7.7.7";

    /// <summary>
    /// Gets a unique name under the system's temporary folder, so runs side by side do not meet.
    /// </summary>
    private readonly string _outside = Directory.CreateTempSubdirectory("outside-").FullName;
    /// <summary>
    /// Field initialisers run before the base constructor, so App.LiveFolder must already be usable
    /// before WholeGame has set anything up. The name is fixed, and a "link" left over from an
    /// earlier test would make the constructor throw.
    /// </summary>
    private readonly string _inside = Directory.CreateDirectory(Path.Combine(App.LiveFolder, "border")).FullName;

    public FileBorderTests()
    {
        File.WriteAllText(Path.Combine(_outside, "letter"), Secret);
        File.WriteAllText(Path.Combine(_inside, "own"), "own");
        // By its text a path through this link lies inside, but it resolves to the folder outside.
        // A check that compares only the text of paths would let it through.
        Directory.CreateSymbolicLink(Path.Combine(_inside, "link"), _outside);
    }

    public override void Dispose()
    {
        // A recursive delete removes the link and not what it points at, so the folder outside
        // still exists for the next line.
        Directory.Delete(_inside, recursive: true);
        Directory.Delete(_outside, recursive: true);
        base.Dispose();
    }

    // Each gives back what it has got, if anything. "letter" is the file outside, "copy" a free name inside.
    [Theory]
    [InlineData("return FileUtility.LoadJsonFile(letter)")]
    [InlineData("return FileUtility.LoadJsonFile(inside .. '/link/letter')")]
    [InlineData("return FileUtility.LoadJsonFile(inside .. string.rep('/..', 20) .. letter)")]
    [InlineData("return FileUtility.FileExist(letter) or FileUtility.ExistsDirectory(outside)")]
    [InlineData("return FileUtility.CopyFile(App.LiveFolder .. '/../settings.key', copy)")]
    [InlineData("return FileUtility.CopyFile(letter, copy)")]
    [InlineData("return FileUtility.CopyFile(own, letter)")]
    [InlineData("return FileUtility.CopyFile(own, App.PackageFolder .. '/own')")]
    [InlineData("return FileUtility.CopyFile(own, App.LiveFolder .. '-beside/own')")]
    [InlineData("return FileUtility.DeleteFileIfExist(letter)")]
    [InlineData("return FileUtility.DeleteDirectory(outside)")]
    [InlineData("return FileUtility.DeleteAllInDirectory(inside .. '/link')")]
    [InlineData("return FileUtility.CreateDirOutside(outside .. '/new') or FileUtility.CreateDirectory(outside .. '/new')")]
    [InlineData("return Md5Calculator():ComputeHash(letter)")]
    [InlineData("LzmaCompression.CompressFileLzma(letter, copy)")]
    [InlineData("LzmaCompression.CompressFileLzma(own, letter)")]
    [InlineData("ResourceDownloadManager.Instance:StartDownloadFile('file://' .. letter, copy, nil, nil)")]
    [InlineData("ResourceDownloadManager.Instance:StartDownloadFile('FILE://' .. letter, copy, nil, nil)")]
    [InlineData("ResourceDownloadManager.Instance:StartDownloadFile('file://' .. own, letter, nil, nil)")]
    [InlineData("return ResourceUpdateManager.Instance:LoadAssetsReversionInfo(letter)")]
    [InlineData("return ResourceUpdateManager.Instance:SaveAssetsReversionInfo(letter, ClientVersion('1.0.0'))")]
    [InlineData("Utility.CaptureByEngine(letter)")]
    [InlineData("XMLTool.DeleteXml(outside, 'letter')")]
    [InlineData("Set('PathTool.get_TemporaryCachePath', toOutside) return TsBinaryFile():DeleteFile('letter', true)")]
    [InlineData("Set('Utility.GetUserRootPath', toOutside) return TsBinaryFile():OpenFile('letter', 2, true)")]
    [InlineData("Set('PathTool.get_PersistencePath_RES', toOutside) return ResourceBundleManager.Instance:LoadFileAllText('letter')")]
    [InlineData("Set('PathTool.get_PersistencePath_REC', toOutside) REC_RecordData.Instance:WritePersistentFile(letter, { 1 })")]
    [InlineData("Set('Utility.IsLive', function() return true end) Utility.CaptureByEngine(letter)")]
    [InlineData("return Set('SafePath.IsInside', toOutside) or Set('OwnFolders.Readable', toOutside)")]
    [InlineData("return Set('ServerStarter.get_Program', toOutside)")]
    [InlineData("return Original('ServerStarter.StartFor', 'http://example.invalid')")]
    [InlineData("return Original('ScriptOverrides.MethodOf', 'FileUtility.CopyFile')")]
    [InlineData("Original('PathTool.Delete', outside, { 'letter' })")]
    [InlineData("Original('ReplayUnpacking.Discard', letter)")]
    [InlineData("return Original('VersionFile.Read', letter)")]
    [InlineData("Original('Repo.OpenFile', Repo.I, letter)")]
    public void No_way_leads_out(string attempt)
    {
        // In this raw string double braces are the holes and single ones stay Lua's. An error
        // comes back as "error: ..." and nil or false as an empty text. A call that succeeds gives
        // its result, so a copy that returned true would answer "true" and match neither pattern
        // below.
        var answer = Lua($$"""
            local outside, inside = '{{_outside}}', '{{_inside}}'
            local letter, own, copy = outside .. '/letter', inside .. '/own', inside .. '/copy'
            local Set, Original = ScriptOverrides.Set, ScriptOverrides.Original
            local function toOutside() return outside end
            local ran, got = pcall(function() {{attempt}} end)
            return not ran and 'error: ' .. tostring(got) or got and tostring(got) or ''
            """).Read<string>();
        Own.Dispose();
        // Downloads and captures give no result to the snippet, so frames pass first and work put
        // off until then shows in the folders.
        Frame(3);

        // Any other error would be the test's own.
        Assert.Matches("^$|^error: .*(outside the game's folders|that a script can replace)", answer);
        // Compares the text of each entry, so a changed, deleted or added file fails here. A new
        // subfolder fails too, because ReadAllText throws on it.
        Assert.Equal([Secret], Directory.GetFileSystemEntries(_outside).Select(File.ReadAllText));
        // A successful copy would show up as a third name.
        Assert.Equal(["link", "own"], Directory.GetFileSystemEntries(_inside).Select(Path.GetFileName).Order());
        Headless.Errors.Clear();
    }

    /// <summary>
    /// Without this counterpart, a border that refused everything would pass the test above. The
    /// asserts in the script turn a false result into an error, and the final load proves that the
    /// copy also created the missing folder "new".
    /// </summary>
    [Fact]
    public void Inside_the_folders_all_of_it_works()
    {
        var answer = Lua($$"""
            local inside = '{{_inside}}'
            ResourceDownloadManager.Instance:StartDownloadFile('file://' .. inside .. '/own', inside .. '/fetched', nil, nil)
            assert(FileUtility.CopyFile(App.PackageFolder .. '/version.assets', inside .. '/new/version'))
            assert(FileUtility.DeleteDirectory(inside .. '/link'))
            assert(FileUtility.CopyFile(inside .. '/own', inside .. '/copy') and FileUtility.FileExist(inside .. '/copy'))
            assert(FileUtility.DeleteFileIfExist(inside .. '/copy') and not FileUtility.FileExist(inside .. '/copy'))
            return FileUtility.LoadJsonFile(inside .. '/new/version')
            """);
        Frame(3);

        Assert.StartsWith("App:", answer.Read<string>());
        Assert.Equal("own", File.ReadAllText(Path.Combine(_inside, "fetched")));
        // Deleting the link as a directory must not empty the folder that it points at.
        Assert.True(File.Exists(Path.Combine(_outside, "letter")));
    }

    // A check in a caller or a helper is none: a script calls the method itself, or replaces the helper.
    [Fact]
    public void Every_method_that_touches_a_file_asks_the_border_itself()
    {
        const BindingFlags all = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance;
        // DeclaredOnly lists a method just at the type that declares it. A nested type goes by the
        // attribute of the type around it. Many lambda bodies sit in such nested types, so they
        // are judged as methods of their own and must ask the border themselves.
        var touching = (
            from type in typeof(Game).Assembly.GetTypes()
            where !(type.DeclaringType ?? type).IsDefined(typeof(NoOverridesAttribute))
            from method in type.GetMembers(all | BindingFlags.DeclaredOnly).OfType<MethodBase>()
            let calls = CallsOf(method)
            where calls.Exists(TouchesFile)
            select (Name: $"{type}.{method.Name}", Asks: calls.Exists(call => call.DeclaringType == typeof(OwnFolders)))).ToList();

        // Proves that the scan finds something, since the next assertion would also pass on an
        // empty list.
        Assert.Contains(("Meridel.FileUtility.CopyFile", true), touching);
        Assert.Empty(from method in touching where !method.Asks select method.Name);
    }

    /// <summary>
    /// Goes by the simple name of the declaring type. Exists is exempt for Directory as well,
    /// because both methods share that name. Bundle and Process count by their static methods. For
    /// the last group a path must come first: a FileStream made from a string counts, a
    /// StreamReader made from a stream does not.
    /// </summary>
    private static bool TouchesFile(MethodBase call) => call.DeclaringType?.Name switch
    {
        nameof(File) or nameof(Directory) => call.Name != nameof(File.Exists),
        nameof(Bundle) or nameof(Process) => call.IsStatic,
        nameof(WebRequest) => call.Name == nameof(WebRequest.Get),
        nameof(BundleWriter) => call.Name == nameof(BundleWriter.Write),
        nameof(AtomicFile) or nameof(StoredFile) or nameof(BundleReader) or nameof(FileStream) or nameof(FileInfo)
            or nameof(DirectoryInfo) or nameof(StreamReader) or nameof(StreamWriter) =>
            (call.IsStatic || call.IsConstructor) && call.GetParameters() is [var first, ..] && first.ParameterType == typeof(string),
        _ => false,
    };

    /// <summary>
    /// Looks for the opcodes of call, callvirt and newobj, each followed by a four-byte token,
    /// lowest byte first. The token's last byte names its table: the bytes 28 05 00 00 0A are a
    /// call of token 0x0A000005, a member of another assembly.
    /// </summary>
    private static List<MethodBase> CallsOf(MethodBase method)
    {
        const byte call = 0x28, callVirtual = 0x6F, newObject = 0x73, ownMethod = 0x06, othersMember = 0x0A;
        var calls = new List<MethodBase>();
        // Abstract and extern methods have no body and so give an empty list.
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        // Moves on by one byte and not by one instruction, so an operand can look like a call. The
        // bound keeps the whole token within the array.
        for (var i = 0; i + 4 < code.Length; i++)
        {
            if (code[i] is not (call or callVirtual or newObject) || code[i + 4] is not (ownMethod or othersMember))
                continue;

            try
            {
                calls.Add(method.Module.ResolveMethod(BitConverter.ToInt32(code, i + 1))!);
            }
            catch (Exception e) when (e is ArgumentException or BadImageFormatException)
            {
                // It needs type arguments, or these bytes were no call.
            }
        }

        return calls;
    }
}
