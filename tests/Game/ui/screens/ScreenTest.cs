using System.Text;

namespace Game.Tests;

/// <summary>Builds screens without templates. Built-in texts read "text" and their id, in every language.</summary>
public abstract class ScreenTest : TestGame
{
    private readonly List<Node> _made = [];

    protected ScreenTest()
    {
        var names = "!IDTxt ZhTxt ZhtTxt EnTxt KoTxt JpTxt ThaTxt SpTxt PtTxt RuTxt FrTxt GeTxt ArTxt ViTxt".Replace(' ', '\t');
        var table = new StringBuilder($"{names}\r\nint{string.Concat(Enumerable.Repeat("\tstring", 13))}\r\n-\r\n");
        for (var id = 10002; id <= 10049; id++)
        {
            var text = id switch { 10014 => "{0}?", 10015 => "{0}?{1}", _ => $"text {id}" };
            table.Append(id).Insert(table.Length, $"\t{text}", 13).Append("\r\n");
        }

        LanguageInternal.InitData(Encoding.UTF8.GetBytes(table.ToString()));

        // What the start of the game has asked waits for a dialog, and ends with the first one.
        var first = MakeDialog();
        first.Node.Active = true;
        first.Node.Parent!.DestroyNow();
    }

    public override void Dispose()
    {
        foreach (var node in _made)
            node.Destroy();

        Frame();
        LanguageInternal.ReleaseData();
        base.Dispose();
    }

    /// <summary>An inactive root; what is added to it is created when it is activated.</summary>
    protected Node MakeRoot(string name)
    {
        var root = new Node(name) { Active = false };
        _made.Add(root);
        return root;
    }

    protected static UILabel MakeLabel(Node parent, string name = "Label")
    {
        var node = new Node(name, parent);
        node.Add<UiRect>();
        node.Add<Label>();
        return node.Add<UILabel>();
    }

    /// <summary>A dialog in its place; the first question opens it. Each of its references has a node of its own.</summary>
    protected ResourceUpdateDialogBox MakeDialog()
    {
        var place = MakeRoot("DialogPanelTemp");
        var node = new Node("ResourceUpdateDialogBox", place) { Active = false };
        var box = node.Add<ResourceUpdateDialogBox>();
        foreach (var field in typeof(ResourceUpdateDialogBox).GetFields())
        {
            field.SetValue(
                box,
                field.FieldType == typeof(UILabel) ? MakeLabel(node, field.Name)
                : field.FieldType == typeof(Button) ? new Node(field.Name, node).Add<Button>()
                : new Node(field.Name, node));
        }

        place.Active = true;
        return box;
    }
}
