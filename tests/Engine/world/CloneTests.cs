/*
 * Checks what Node.Clone copies, what it redirects and what it leaves out, and the FieldMap that
 * lists the stored members of a type. Most tests fill the private Data component, clone its node
 * and compare the two sides. Data mixes members that are stored with members that are not, and the
 * list of names in the FieldMap test is the exact expectation for it. Early shows when the data
 * arrive relative to OnCreated, and Failing shows what a throwing setter does to the rest of the
 * copy. Each test has its own TestWorld, which also receives the errors that are logged.
 */
using System.Reflection;

namespace Engine.Tests;

public class CloneTests : IDisposable
{
    private readonly TestWorld _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_copy_has_poses_flags_and_a_name_of_its_own()
    {
        var original = new Node("unit")
        {
            Tag = "Player",
            Layer = 3,
            Position = new Vector3(1, 2, 3),
            Angles = new Vector3(0, 90, 0),
            LocalScale = new Vector3(2, 2, 2),
        };
        // Switched off so that the copy has a flag to carry over at each level: Active on a child
        // node, Enabled on a component.
        new Node("shadow", original) { Active = false };
        original.Add<Data>().Enabled = false;
        var parent = new Node("parent") { Position = new Vector3(10, 0, 0) };

        var copy = original.Clone(parent);

        // Only the root gets the "(Clone)" suffix; the child is still found as "shadow" below.
        Assert.Equal(("unit(Clone)", "Player", 3), (copy.Name, copy.Tag, copy.Layer));
        Assert.Equal(
            (original.LocalPosition, original.LocalRotation, original.LocalScale),
            (copy.LocalPosition, copy.LocalRotation, copy.LocalScale));
        // The local pose is kept, not the place in the world: (1, 2, 3) under a parent at (10, 0,
        // 0) gives (11, 2, 3).
        Assert.Equal(new Vector3(11, 2, 3), copy.Position);
        Assert.False(copy.Find("shadow")!.Active || copy.Get<Data>()!.Enabled);
    }

    [Fact]
    public void References_inside_the_tree_lead_to_the_copy_and_others_stay()
    {
        var outside = new Node("outside").Add<Data>();
        var root = new Node("root");
        var leaf = new Node("leaf", root);
        var data = root.Add<Data>();
        var leafData = leaf.Add<Data>();
        (data.Place, data.Partner, data.Other, data.Anything) = (leaf, leafData, outside, leafData);
        // Mixes the cases in one array: two nodes of the tree, which must be redirected, a null,
        // which must keep its slot, and a node outside, which must stay the same.
        data.Bones = [leaf, null, root, outside.Node];
        data.Slots = [new Slot { Node = leaf, Weight = 2 }];
        // The reference lies two levels deep, in a class inside a struct, so the redirection has
        // to go through both.
        data.Pair.Slot.Node = leaf;

        var copy = root.Clone();

        var copied = copy.Get<Data>()!;
        var copiedLeaf = copy.Find("leaf")!;
        Assert.Same(copiedLeaf, copied.Place);
        Assert.Same(copiedLeaf.Get<Data>(), copied.Partner);
        Assert.Same(copiedLeaf.Get<Data>(), copied.Anything);
        Assert.Same(outside, copied.Other);
        Assert.Equal([copiedLeaf, null, copy, outside.Node], copied.Bones);
        Assert.Same(copiedLeaf, copied.Slots[0].Node);
        Assert.Same(copiedLeaf, copied.Pair.Slot.Node);
        // The original must still point to its own leaf; redirecting in place would have changed
        // it.
        Assert.Same(leaf, data.Place);

        // A later copy of the leaf alone must not follow traces of the first one.
        copiedLeaf.Get<Data>()!.Place = root;
        // The first Clone paired root with copy. If that pair were still remembered, this would
        // yield copy instead of root, which lies outside the tree cloned here.
        Assert.Same(root, copiedLeaf.Clone().Get<Data>()!.Place);
    }

    [Fact]
    public void Each_copy_gets_containers_of_its_own_and_no_callbacks()
    {
        var data = new Node("a").Add<Data>();
        data.Numbers = [1, 2];
        data.Texts = ["x"];
        data.Slots = [new Slot { Weight = 2 }];
        data.Maybe = 5;
        data.Size = 7;
        data.Done = () => { };
        data.Table["key"] = 1;
        data.Runtime = new Runtime();

        var copy = data.Node.Clone().Get<Data>()!;
        // The original is changed after the cloning, so a container or Slot shared by both sides
        // would show 100 or "y" in the copy.
        data.Numbers[0] = 100;
        data.Slots[0].Weight = 100;
        data.Texts.Add("y");

        Assert.Equal([1, 2], copy.Numbers);
        Assert.Equal(["x"], copy.Texts);
        Assert.Equal(2, copy.Slots[0].Weight);
        Assert.Equal((5, 7), (copy.Maybe, copy.Size));
        Assert.Null(copy.Done);
        Assert.Null(copy.Runtime);
        // Table is not stored, so the copy has the empty dictionary of its own field initializer,
        // whereas Done and Runtime have no initializer and stay null.
        Assert.Empty(copy.Table);
    }

    [Fact]
    public void Data_and_references_are_there_before_the_created_call()
    {
        // Templates with dormant components get no OnCreated, so the only such call comes from the
        // Clone below, after Place can have been filled.
        var template = Node.NewTemplate("template", null);
        var leaf = Node.NewTemplate("leaf", template);
        ((Early)template.AddDormant(typeof(Early))).Place = leaf;

        var copy = template.Clone();

        // Seen is what Place held during OnCreated. That it is the child of the copy, not the leaf
        // of the template, proves that references were already redirected by then.
        Assert.Same(copy.Child(0), copy.Get<Early>()!.Seen);
        Assert.True(template.IsTemplate && !copy.IsTemplate && !copy.Child(0).IsTemplate);
    }

    [Fact]
    public void A_setter_that_fails_spoils_neither_the_copy_nor_other_components()
    {
        var node = new Node("a");
        // Stands before Data on the node, so a copying that gave up at the exception would leave
        // Size at 0 instead of 7.
        node.Add<Failing>();
        node.Add<Data>().Size = 7;

        var copy = node.Clone();

        Assert.Equal(7, copy.Get<Data>()!.Size);
        _world.ExpectError("refused");
    }

    [Theory]
    [InlineData("Place,Partner,Other,Anything,Bones,Numbers,Texts,Slots,Pair,Maybe,Look,Enabled,Size")]
    public void Public_fields_and_marked_properties_of_plain_data_are_stored(string names)
    {
        const BindingFlags All = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;
        var members = typeof(Data).GetMembers(All);
        // Inherited members are looked up too, which is how Enabled gets into the list. Both sides
        // are sorted and compared as sequences, so a missing, extra or repeated name fails;
        // whoever adds a stored member to Data must add its name above.
        var stored = members.Select(member => member.Name).Where(name => FieldMap.Of(typeof(Data)).Find(name) is not null);

        Assert.Equal(names.Split(',').Order(), stored.Order());
    }

    [Fact]
    public void Members_are_read_and_written_by_name_in_boxed_structs_too()
    {
        var data = new Node("a").Add<Data>();
        var map = FieldMap.Of(typeof(Data));
        // Held as object so that Set writes into this very box. A variable of type Rect would be
        // boxed anew for the call and the written width lost.
        object area = new Rect(1, 2, 3, 4);

        map.Find("Size")!.Set(data, 9);
        FieldMap.Of(typeof(Rect)).Find("Width")!.Set(area, 30f);

        Assert.Equal(9, data.Size);
        Assert.Equal(9, map.Find("Size")!.Get(data));
        Assert.Equal(new Rect(1, 2, 30, 4), area);
        Assert.Null(map.Find("Secret"));
    }

    private sealed class Slot
    {
        public Node? Node;
        public float Weight;
    }

    private struct Pair
    {
        public Slot Slot = new();

        /// <summary>
        /// C# demands a declared constructor in a struct with field initializers. It runs for new
        /// Pair() but not for default(Pair), where Slot would be null.
        /// </summary>
        public Pair() { }
    }

    /// <summary>Something that lives at run time: it has a state of its own.</summary>
    private sealed class Runtime
    {
        public int Number;
        private readonly int _secret = 3;

        public int Sum => Number + _secret;
    }

    /// <summary>
    /// The members down to Look are the stored kinds, apart from the constant, static and readonly
    /// ones at the top. From Done to Tag come types that are not stored, and of the two properties
    /// only the one marked Stored is.
    /// </summary>
    private sealed class Data : Component
    {
        public const int Constant = 1;
        public static int Shared;
        public readonly int Fixed = 1;

        public Node? Place;
        public Data? Partner, Other;
        public EngineObject? Anything;
        public Node?[] Bones = [];
        public int[] Numbers = [];
        public List<string> Texts = [];
        public List<Slot> Slots = [];
        public Pair Pair = new();
        public int? Maybe;
        public Color Look;

        public Action? Done;
        public Dictionary<string, int> Table = [];
        public Signal<int> Changed = new();
        public Runtime? Runtime;
        public IClipEvents? Listener;
        public object? Tag;

        [Stored] public int Size { get; set; }

        public int Free { get; set; }

        private int Secret;

        public int Reveal() => Secret;
    }

    private sealed class Early : Component
    {
        public Node? Place;

        public Node? Seen { get; private set; }

        /// <summary>
        /// Keeps what was in Place at this moment, so that a later assignment can't hide a call
        /// that came too early.
        /// </summary>
        protected override void OnCreated() => Seen = Place;
    }

    private sealed class Failing : Component
    {
        [Stored]
        public int Value
        {
            get => 0;
            set => throw new InvalidOperationException("refused");
        }
    }
}
