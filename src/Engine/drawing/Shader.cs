using System.Runtime.InteropServices;
using System.Text;

namespace Engine;

/// <summary>How a surface looks: a program for the graphics card in variants, one for each set of keywords.</summary>
public sealed class Shader : EngineObject
{
    private static readonly Lock Registry = new();
    private static readonly Dictionary<string, int> Ids = [];
    private static readonly List<string> Names = [""]; // 0 is no property
    private static readonly Dictionary<string, ulong> KeywordBits = [];
    private static ulong _globalKeywords;

    private readonly Dictionary<(ulong Keywords, int Bones), Variant> _variants = [];
    private readonly List<string> _keywords;
    private readonly ulong _keywordMask;
    private readonly string _text;
    private bool _isReported;

    private Shader(ShaderFile file, string text)
    {
        Name = file.Name;
        Properties = file.Properties.ToArray();
        Blend = file.Blend;
        DepthTest = file.DepthTest;
        DepthWrite = file.DepthWrite;
        Cull = file.Cull;
        Needs = file.Needs;
        _keywords = file.Keywords;
        foreach (var keyword in _keywords)
            _keywordMask |= KeywordBit(keyword);
        _text = text;
    }

    /// <summary>What draws when a shader does not compile or is missing.</summary>
    internal static Shader Grey => field ??= FromSource("Grey", ShaderHead.Grey);

    /// <summary>Draws the interface. Part of the engine, so that messages can be shown without any file.</summary>
    internal static Shader Interface => field ??= FromSource("Interface", ShaderHead.Interface);

    internal IReadOnlyList<string> Keywords => _keywords;
    internal ShaderProperty[] Properties { get; }
    internal Blend Blend { get; }
    internal bool DepthTest { get; }
    internal bool DepthWrite { get; }
    internal bool Cull { get; }
    internal ShaderNeeds Needs { get; }

    /// <summary>Whether the graphics card takes it.</summary>
    public bool IsSupported => !IsDestroyed && Compile(0, 0).Works;

    public bool Has(int property)
    {
        foreach (var known in Properties)
            if (known.Id == property)
                return true;
        return false;
    }

    /// <summary>The number of a property's name, the same in all shaders. Any thread.</summary>
    public new static int Id(string property)
    {
        lock (Registry)
        {
            ref var id = ref CollectionsMarshal.GetValueRefOrAddDefault(Ids, property, out var known);
            if (!known)
            {
                id = Names.Count;
                Names.Add(property);
            }

            return id;
        }
    }

    public static string NameOf(int property)
    {
        lock (Registry)
            return property > 0 && property < Names.Count ? Names[property] : "";
    }

    /// <summary>Switches a keyword on for all materials.</summary>
    public static void SetGlobal(string keyword, bool on)
    {
        var bit = KeywordBit(keyword);
        _globalKeywords = on ? _globalKeywords | bit : _globalKeywords & ~bit;
    }

    /// <summary>Reads a shader file; its programs compile at first use. Any thread.</summary>
    /// <param name="name">Names the shader when its header does not.</param>
    /// <exception cref="InvalidDataException">The header is damaged.</exception>
    internal static Shader FromSource(string name, string text) => new(ShaderFile.Read(name, text), text);

    internal static ulong KeywordBit(string keyword)
    {
        lock (Registry)
        {
            ref var bit = ref CollectionsMarshal.GetValueRefOrAddDefault(KeywordBits, keyword, out var known);
            if (!known && KeywordBits.Count > 64)
                EngineLog.Write(LogKind.Error, $"Keyword {keyword} is ignored: there are 64 others");
            else if (!known)
                bit = 1ul << (KeywordBits.Count - 1);
            return bit;
        }
    }

    /// <summary>The program for these keywords and the global ones; the grey one when it does not compile.</summary>
    /// <param name="bones">How many bones move a vertex at most: 0, 1 or 4.</param>
    internal int Program(ulong keywords, int bones)
    {
        if (IsDestroyed)
            return 0;

        var variant = Compile((keywords | _globalKeywords) & _keywordMask, bones);
        if (variant.Works)
            return variant.Handle.On(GpuHandle.Gpu);
        return this == Grey ? 0 : Grey.Program(0, bones);
    }

    internal static void Reset() => _globalKeywords = 0;

    internal override void Released()
    {
        foreach (var variant in _variants.Values)
            variant.Handle.Free();
        _variants.Clear();
    }

    private Variant Compile(ulong keywords, int bones)
    {
        var gpu = GpuHandle.Gpu;
        if (_variants.TryGetValue((keywords, bones), out var variant) && variant.Gpu == gpu)
            return variant;

        var program = gpu.MakeProgram(Source(keywords, bones), out var error);
        if (program == 0 && !_isReported)
        {
            _isReported = true; // its other variants hardly fare better
            EngineLog.Write(LogKind.Error, $"Shader {Name} draws grey, it does not compile: {error}");
        }

        return _variants[(keywords, bones)] = new(gpu, new(gpu, program), program != 0);
    }

    private string Source(ulong keywords, int bones)
    {
        var source = new StringBuilder();
        source.Append("#define BONES ").Append(bones).Append('\n');
        foreach (var keyword in _keywords)
            if ((KeywordBit(keyword) & keywords) != 0)
                source.Append("#define ").Append(keyword).Append('\n');

        source.Append(ShaderHead.Text);
        foreach (var property in Properties)
        {
            var name = NameOf(property.Id);
            if (property.Kind == PropertyKind.Texture)
                source.Append($"uniform sampler2D {name};\nuniform vec4 {name}_Area;\n");
            else
                source.Append($"uniform vec4 {name};\n");
            if (property.Kind == PropertyKind.Number)
                source.Append($"#define {name} {name}.x\n"); // a macro does not expand itself
        }

        return source.Append("#line 1\n").Append(_text).ToString();
    }

    private readonly record struct Variant(IGpu Gpu, GpuHandle Handle, bool Works);
}
