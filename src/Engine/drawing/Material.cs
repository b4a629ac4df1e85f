/*
 * Holds a shader together with the few properties that were set on top of it. Only those take a
 * slot, and the first _slotCount entries of _slots are in use. Setters reach their slot through
 * Change, which adds it on first use; readers go through Find and fall back to a default. When an
 * item is drawn, AddUniforms walks the shader's properties, not the slots, so a slot the shader
 * does not know is kept but not sent. Changes rises with each edit and tells others that their
 * derived data is stale.
 */
namespace Engine;

/// <summary>A shader with its settings.</summary>
public sealed class Material : EngineObject
{
    internal static readonly int MainTextureId = Shader.Id("_MainTex");
    private static readonly int MaskTextureId = Shader.Id("_MaskTex"), MaskAreaId = Shader.Id("_MaskArea");
    private static readonly Vector4 WholeArea = new(1, 1, 0, 0);

    private Slot[] _slots = [];
    private int _slotCount;
    private ulong _keywords;

    public Material(Shader shader)
    {
        Shader = shader;
        Name = Shader.Name;
    }

    public Material(Material copy)
    {
        Shader = copy.Shader;
        Name = copy.Name;
        CopyFrom(copy);
    }

    /// <summary>A missing one draws grey.</summary>
    public Shader Shader
    {
        get;
        set
        {
            field = value.OrNull() ?? Shader.Grey;
            Changes++;
        }
    }

    /// <summary>"_MainTex".</summary>
    public Texture? MainTexture
    {
        get => GetTexture(MainTextureId);
        set => Set(MainTextureId, value);
    }

    /// <summary>Grows with every change, for those who keep what they made of it.</summary>
    internal int Changes { get; private set; }

    public void Set(int property, float value) => Change(property).Value = new(value, 0, 0, 0);
    public void Set(int property, Vector4 value) => Change(property).Value = value;
    public void Set(int property, Color value) => Change(property).Value = new(value.R, value.G, value.B, value.A);
    public void Set(int property, Texture? value) => Change(property).Texture = value;

    /// <summary>The value set here, else the shader's own.</summary>
    public Vector4 Get(int property)
    {
        var at = Find(property);
        if (at >= 0)
            return _slots[at].Value;

        foreach (ref readonly var known in Shader.Properties.AsSpan())
            if (known.Id == property)
                return known.Default;
        return default;
    }

    public Texture? GetTexture(int property) => Find(property) is >= 0 and var at ? _slots[at].Texture.OrNull() : null;

    /// <summary>Which part of a texture shows: coordinates are multiplied, then moved.</summary>
    public void SetArea(int property, Vector2 scale, Vector2 offset) =>
        Change(property).Area = new(scale.X, scale.Y, offset.X, offset.Y);

    public Vector4 GetArea(int property) => Find(property) is >= 0 and var at ? _slots[at].Area : WholeArea;

    public void SetKeyword(string keyword, bool on)
    {
        var bit = Shader.KeywordBit(keyword);
        // A keyword that got no bit of its own yields 0, which leaves the mask as it was.
        _keywords = on ? _keywords | bit : _keywords & ~bit;
        Changes++;
    }

    /// <summary>Takes all but the shader.</summary>
    public void CopyFrom(Material other)
    {
        // The array is kept when it is large enough, so repeated copying does not allocate.
        if (_slots.Length < other._slotCount)
            _slots = new Slot[other._slots.Length];

        other._slots.AsSpan(0, other._slotCount).CopyTo(_slots);
        // Wipes slots left from a longer earlier list, so that they hold no textures alive.
        _slots.AsSpan(other._slotCount).Clear();
        _slotCount = other._slotCount;
        _keywords = other._keywords;
        Changes++;
    }

    /// <summary>
    /// The extra keywords count for this call only and are not stored.
    /// </summary>
    internal int Program(int bonesPerVertex, ulong moreKeywords = 0) => Shader.Program(_keywords | moreKeywords, bonesPerVertex);

    /// <summary>Appends what the shader needs to know. False when a texture has been destroyed: nothing shows.</summary>
    internal bool AddUniforms(RenderListBuilder list, in ItemLook look)
    {
        foreach (ref readonly var property in Shader.Properties.AsSpan())
        {
            var at = Find(property.Id);
            if (property.Kind != PropertyKind.Texture)
            {
                var own = at >= 0 ? _slots[at].Value : property.Default;
                // The mask's area comes from the item only when the item brings a mask; otherwise
                // the material's own value stands.
                list.AddUniform(property.Id, look.Mask != 0 && property.Id == MaskAreaId ? look.MaskArea : own);
                continue;
            }

            // The item's picture or mask goes first, then the material's texture, then the
            // shader's default. The slot is read without OrNull, so a destroyed texture is not
            // replaced by the default: its handle of 0 ends in false. What was appended before
            // that stays in the list until DropUniforms takes it back.
            var texture = property.Id == MainTextureId ? look.Picture : property.Id == MaskTextureId ? look.Mask : 0;
            if (texture == 0)
                texture = ((at >= 0 ? _slots[at].Texture : null) ?? property.DefaultTexture).Handle;
            if (texture == 0)
                return false;

            list.AddTexture(property.Id, texture);
            list.AddUniform(property.AreaId, at >= 0 ? _slots[at].Area : WholeArea);
        }

        return true;
    }

    private int Find(int property)
    {
        for (var i = 0; i < _slotCount; i++)
            if (_slots[i].Property == property)
                return i;
        return -1;
    }

    /// <summary>
    /// The reference points into _slots, so it must be written at once: a later Change may move the
    /// array. A new slot doubles a full array, from 0 to 4, then 8.
    /// </summary>
    private ref Slot Change(int property)
    {
        Changes++;
        var at = Find(property);
        if (at < 0)
        {
            // Starts from the shader's default, so that setting only a texture or an area does not
            // zero the value. Get must run before _slotCount rises, or Find would look at the slot
            // not yet filled, even past the end of a full array.
            var fresh = new Slot { Property = property, Value = Get(property), Area = WholeArea };
            at = _slotCount++;
            if (at == _slots.Length)
                Array.Resize(ref _slots, Math.Max(4, at * 2));
            _slots[at] = fresh;
        }

        return ref _slots[at];
    }

    /// <summary>
    /// A float lies in Value.X with the rest 0, a color in X to W as red, green, blue and alpha.
    /// </summary>
    private struct Slot
    {
        public int Property;
        public Vector4 Value, Area;
        public Texture? Texture;
    }
}
