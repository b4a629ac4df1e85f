/*
 * Checks XMLTool both directly and through Lua: loading, changing, saving and deleting files, and
 * refusing damaged files or places outside the game's folders. Work is done in a folder below the
 * live folder, while a second temporary folder plays the forbidden place. Scripts go through Run,
 * which registers the text as a Lua module, runs it and returns its variable "result".
 */
using System.Text;
using System.Xml;

namespace Game.Tests;

public sealed class XMLToolTests : TestGame
{
    private const string Module = "test.xml";

    private readonly string _folder = Path.Combine(App.LiveFolder, "xml");
    private readonly string _outside = Directory.CreateTempSubdirectory("meridel-").FullName;

    public XMLToolTests() => Directory.CreateDirectory(_folder);

    public override void Dispose()
    {
        // The module table is shared by the process, so the test's entry must not outlive it.
        LuaModules.All.Remove(Module);
        Directory.Delete(_folder, recursive: true);
        Directory.Delete(_outside, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void A_missing_file_gives_an_empty_root_and_is_written_only_when_saved()
    {
        var folder = Path.Combine(_folder, "new");

        var document = XMLTool.LoadXml(folder, "a.xml", "Cards");
        // Deleting a file that was never written must pass without an exception. GetFiles then
        // also shows that the folder itself exists by now, as it would throw otherwise.
        XMLTool.DeleteXml(folder, "a.xml");
        Assert.Empty(Directory.GetFiles(folder));

        // The folder "deeper" does not exist yet; SaveXml has to create it.
        XMLTool.SaveXml(document, folder + "/deeper", "a.xml");
        Assert.Equal(
            ["""<?xml version="1.0" encoding="utf-8" standalone="yes"?>""", "<Cards />"],
            File.ReadAllLines(folder + "/deeper/a.xml"));
    }

    [Fact]
    public void A_script_reads_changes_and_saves_a_file_but_cannot_use_the_document_itself()
    {
        File.WriteAllText(Path.Combine(_folder, "a.xml"), "<r><a>1</a><a>2</a><b/></r>");

        // The result is put together from "2" for the two nodes found, "<&" for the second one
        // after its move below b, nothing for /r/a as none is left there, "x" for the attribute,
        // and "false" because doc:Save fails when called from Lua. That the text "<&" survives
        // saving and loading shows that it is escaped in the file.
        var result = Run("""
            local doc = XMLTool.LoadXml(folder, 'a.xml', 'other')
            local root, list = XMLTool.GetXMLNodeByXpath(doc, '/r'), XMLTool.GetXMLNodeListByXpath(doc, '//a')
            local count = XMLTool.GetXMLNodeListCount(list)
            local first, second = XMLTool.GetXMLNode(list, 0), XMLTool.GetXMLNode(list, 1)
            XMLTool.SetNodeText(second, '<&')
            XMLTool.RemoveChild(root, first)
            XMLTool.AppendChild(XMLTool.GetNode(root, 'b'), second)
            local new = XMLTool.CreateElement(doc, 'c')
            new:SetAttribute('id', 'x')
            XMLTool.AppendChild(root, new)
            XMLTool.SaveXml(doc, folder, 'a.xml')

            local isOpen = pcall(function() doc:Save(folder .. '/b.xml') end)
            doc = XMLTool.LoadXml(folder, 'a.xml', 'other')
            result = count .. XMLTool.GetNodeText(doc, '/r/b/a') .. XMLTool.GetNodeText(doc, '/r/a')
                .. XMLTool.GetNodeText(doc, '/r/c/@id') .. tostring(isOpen)
            """);

        Assert.Equal("2<&xfalse", result);
    }

    [Theory]
    [InlineData("<r><a></r>")]
    [InlineData("")]
    [InlineData("""<!DOCTYPE r [<!ENTITY e SYSTEM "other.txt">]><r>&e;</r>""")]
    public void A_damaged_file_or_one_with_a_document_type_is_not_taken_for_an_empty_one(string text)
    {
        File.WriteAllText(Path.Combine(_folder, "a.xml"), text);

        // The exception matters: an empty root in its place could later be saved over the player's
        // damaged file.
        Assert.Throws<XmlException>(() => XMLTool.LoadXml(_folder, "a.xml", "r"));
    }

    [Theory]
    [InlineData("whole path")]
    [InlineData("dots")]
    [InlineData("link")]
    public void No_file_outside_the_games_folders_is_reached(string way)
    {
        var file = Path.Combine(_outside, "a.xml");
        File.WriteAllText(file, "<private/>");
        // Three ways to the same outside file: its folder given directly, a name that climbs up
        // with ".." from an allowed folder, and an allowed folder that is a link to the outside
        // one.
        var (directory, name) = way switch
        {
            "whole path" => (_outside, "a.xml"),
            "dots" => (_folder, Path.GetRelativePath(_folder, file)),
            _ => (Directory.CreateSymbolicLink(Path.Combine(_folder, "link"), _outside).FullName, "a.xml"),
        };

        // A document from an allowed place, so that SaveXml below can fail for its target alone.
        var own = XMLTool.LoadXml(_folder, "own.xml", "r");

        Assert.Throws<UnauthorizedAccessException>(() => XMLTool.LoadXml(directory, name, "r"));
        Assert.Throws<UnauthorizedAccessException>(() => XMLTool.SaveXml(own, directory, name));
        Assert.Throws<UnauthorizedAccessException>(() => XMLTool.DeleteXml(directory, name));
        // The content proves that neither SaveXml nor DeleteXml touched the file before throwing.
        Assert.Equal("<private/>", File.ReadAllText(file));
    }

    private string Run(string text)
    {
        // Long brackets keep Lua from reading the backslashes of a Windows path as escapes. The
        // local takes the first line, so line numbers in Lua errors are one higher than in the
        // text.
        LuaModules.All[Module] = Encoding.UTF8.GetBytes($"local folder = [[{_folder}]]\n{text}");
        var script = LuaScript.Create(Module)!;
        var result = script.module!["result"].ToString();
        LuaScript.Destroy(script);
        return result;
    }
}
