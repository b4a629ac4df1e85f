/*
 * Controls how a unit looks: the materials, tints and glow of its meshes, its visibility, its
 * shadow and the lookup of its bones. InitModelRenderers notes the meshes with the materials and
 * colours they came with, and later steps work from those notes: ChangeModelTexture multiplies the
 * noted tints, and RestoreMaterials puts the noted materials back. Setting Camp recolours the
 * unit; setting IsVisible switches its drawables and, when true, requests the preloads put off
 * until then. Swapped materials and textures arrive in callbacks, so the look can change some time
 * after the call that asked for it.
 */
namespace Meridel;

// The model: the colours of its side, the tint of a selection, its shadow and its bones.
public abstract partial class Agent
{
    public const string MAT_PROP_NAME_COLOR = "_Color";
    public const string RES_PATH_TEX_NAME_BUILDING = "Models/Building/Textures/";
    public const string RES_PATH_TEX_NAME_ARMY = "Models/Army/Textures/";

    private const int Bones = (int)ENUM_SING_PLACE.SING_PLACE_BODY_POS_MAX_NUM;
    private const string Emission = "_EmissionColor";
    private const string Selected = "_Selected";

    private static readonly int ColorId = Shader.Id(MAT_PROP_NAME_COLOR), EmissionId = Shader.Id(Emission);

    private static readonly MaterialModifier.MaterialPropertyVar[]
        m_cSelFxSameCampColor = [new MaterialModifier.MatPropVarColor(Emission, new Color(0.109f, 0.25f, 0.101f, 0.521f))],
        m_cSelFxEnemyCampColor = [new MaterialModifier.MatPropVarColor(Emission, new Color(0.25f, 0.102f, 0.102f, 0.521f))];

    private static readonly List<Drawable> FoundDrawables = [];

    // From the template.
    public Node? _hitPosObj;
    /// <summary>
    /// GetBoneTransformBySingPlace checks against the shorter of this array and Bones, so an array
    /// of another length is no problem. Its cast to uint turns a negative place into a huge number,
    /// which gives null as well.
    /// </summary>
    public Node?[] _bonesList = new Node?[Bones];
    public List<Node?> _effectInPrefabList = [];

    // The meshes right below the unit's node, with their materials and colours as loaded.
    private readonly List<Drawable> childRenderers = [];
    /// <summary>
    /// Runs parallel to childRenderers and _loadedMaterials: index i means the same mesh in all
    /// three, so add to them together.
    /// </summary>
    private readonly List<Vector4> childRendererColorTints = [];
    private readonly List<Material?> _loadedMaterials = [];

    private readonly List<Drawable> _meshes = []; // also those that hang on bones
    private BlobShadow? _shadowObj;
    private CampType _camp = CampType.Invalid;
    private bool _isVisible;
    /// <summary>
    /// Keeps a second ChangeSelectShader from applying the highlight twice, and RebackSelectShader
    /// from recovering one that was not applied.
    /// </summary>
    private bool _onSelectEffect;
    private bool _hasScriptedMaterials;

    /// <summary>Where projectiles aim.</summary>
    public Node? HitPosObj => _hitPosObj;

    public List<Drawable> ChildrenRenderers => childRenderers;

    /// <summary>Set the player first: the look depends on whose side he is.</summary>
    public CampType Camp
    {
        get => _camp;
        set
        {
            // Stored before the exit for skill objects, so they know their side too. LoadMaterial
            // also reads it when a material arrives later.
            _camp = value;
            if (IsForUseSkill)
                return;

            ChangeModelTexture(value);
            ChangeGameObjectTagAndLayer();
        }
    }

    public bool IsVisible
    {
        get => _isVisible;
        set
        {
            // Must be set before the two calls below, which work by the new value.
            _isVisible = value;
            UpdateVisible();
            if (value)
                RequestPreLoadsForLater();
        }
    }

    /// <summary>To the local player.</summary>
    public RelationType GetRelationType()
    {
        // Count stands for an unknown relation. It is neither Opposed nor Allied, so
        // ChangeModelTexture then leaves the side keyword alone.
        if (Room.Current is not { LocalPlayer: { } local } room)
            return RelationType.Count;

        if (Player is not null)
            return room.RelationManager.GetRelation(Player, local);

        Repo.LogError("Player is Null ...");
        return RelationType.Count;
    }

    /// <summary>Gives it the colours of its side, and the tint and texture that the scene asks for.</summary>
    public void ChangeModelTexture(CampType camp)
    {
        var scene = AgentTintColorInScene.Instance.OrNull();
        var texture = scene?.GetAgentTextureAffixByName(Name);
        var relation = GetRelationType();
        var tint = scene?.m_agentTintColor ?? Color.White;
        // Alpha is scaled too: tint (0.5, 1, 1, 1) with intensity 2 gives (1, 2, 2, 2). Without a
        // scene object the factor is plain white.
        var factor = new Vector4(tint.R, tint.G, tint.B, tint.A) * (scene?.m_colorIntensity ?? 1);
        for (var i = 0; i < childRenderers.Count; i++)
        {
            if (childRenderers[i].Own is not { } material)
                continue;

            if (relation is RelationType.Opposed or RelationType.Allied)
                material.SetKeyword(MaterialModifier.AGENT_COLOR_SHADER_KEYWORD, relation == RelationType.Opposed);

            // Starts from the tint noted at creation, not from the current colour, so repeated
            // calls do not pile up. A noted (0.8, 0.5, 0.5, 1) times (1, 2, 2, 2) gives (0.8, 1,
            // 1, 2).
            if (scene is not null && material.Shader.Has(ColorId))
                material.Set(ColorId, childRendererColorTints[i] * factor);

            if (!string.IsNullOrEmpty(texture) && !texture.Equals(material.MainTexture?.Name, StringComparison.OrdinalIgnoreCase))
                LoadTexture(material, texture);
        }
    }

    /// <summary>Swaps each material for the one of its name with "_Selected", or back.</summary>
    public void ModifyMaterial(bool selected)
    {
        foreach (var renderer in childRenderers)
        {
            // The name becomes part of an asset path, so the instance suffix has to go: "Tank
            // (Instance)" becomes "Tank".
            if (renderer.Own?.Name.Replace(" (Instance)", "") is not { } name)
                continue;

            // "Tank" becomes "Tank_Selected", and the way back cuts at index 4. A name already in
            // the wanted form asks for no load.
            if (selected && !name.EndsWith(Selected, StringComparison.OrdinalIgnoreCase))
                LoadMaterial(renderer, name + Selected);
            else if (!selected && name.LastIndexOf(Selected, StringComparison.OrdinalIgnoreCase) is >= 0 and var end)
                LoadMaterial(renderer, name[..end]);
        }
    }

    public void ModifyEmissionColor(Color color)
    {
        _hasScriptedMaterials = true;
        foreach (var renderer in childRenderers)
        {
            if (renderer.Own is { Shader.Name: "Custom/UnlitEmission" or "Custom/BumpedSpecularEmission" } material)
                material.Set(EmissionId, color);
        }
    }

    /// <summary>Lights it up: the skill card in the player's hand would reach it.</summary>
    public void ChangeSelectShader(bool isFriend)
    {
        // Without a modifier the flag stays false, so a later call can still light the unit up.
        if (_onSelectEffect || MaterialModifier.Instance is not { } modifier)
            return;

        // RebackSelectShader recovers with the same logic type and number; change them in both
        // places.
        modifier.SetupMaterialForAgent(this, CParamNode.ELogicType.DamageRange, 0);
        modifier.ApplyMaterialPropertyForAgent(this, isFriend ? m_cSelFxSameCampColor : m_cSelFxEnemyCampColor);
        _onSelectEffect = true;
    }

    public void RebackSelectShader()
    {
        if (_onSelectEffect)
            MaterialModifier.Instance?.RecoveryMaterialForAgent(this, CParamNode.ELogicType.DamageRange, 0);

        _onSelectEffect = false;
    }

    /// <summary>
    /// Reaches the meshes in childRenderers, not those deeper on bones, and does not look at
    /// _isVisible.
    /// </summary>
    public void EnableRenders()
    {
        foreach (var renderer in childRenderers)
            renderer.Enabled = true;
    }

    public void EnableShadow() => SwitchShadow(true);

    public void DisableShadow() => SwitchShadow(false);

    /// <summary>Switches the effects that are built into the model.</summary>
    public void ResetEffectInPrefab(bool on)
    {
        foreach (var effect in _effectInPrefabList)
            effect?.Active = on;
    }

    /// <summary>None for the places that are no bones.</summary>
    public Node? GetBoneTransformBySingPlace(ENUM_SING_PLACE place) =>
        (uint)place < Math.Min(_bonesList.Length, Bones) ? _bonesList[(int)place] : null;

    /// <summary>
    /// Appends to its lists, so it is meant to run once per node, from OnCreated.
    /// </summary>
    private void InitModelRenderers()
    {
        foreach (var mesh in FindDrawables())
        {
            if (!IsMesh(mesh))
                continue;

            _meshes.Add(mesh);
            if (mesh.Node != Node && mesh.Node.Parent != Node)
                continue;

            childRenderers.Add(mesh);
            _loadedMaterials.Add(mesh.Shared);
            // White stands in where there is no material or no colour property, so multiplying by
            // it changes nothing.
            childRendererColorTints.Add(mesh.Shared?.Shader.Has(ColorId) == true ? mesh.Shared.Get(ColorId) : Vector4.One);
        }

        FoundDrawables.Clear();
    }

    private void UpdateVisible()
    {
        var drawables = FindDrawables();
        for (var i = 0; i < drawables.Count; i++)
        {
            // A mesh just stops drawing, so nodes hanging below it stay active. The unit's own
            // node must not be deactivated either, as that would switch off the whole unit. Other
            // drawables go off with their node.
            if (IsMesh(drawables[i]) || drawables[i].Node == Node)
                drawables[i].Enabled = _isVisible;
            else
                drawables[i].Node.Active = _isVisible;
        }

        drawables.Clear();
    }

    /// <summary>All but the shadow, which has a switch of its own. The list serves all units: empty it after use.</summary>
    private List<Drawable> FindDrawables()
    {
        // Inactive nodes are included because UpdateVisible deactivates some and must find them
        // again to show them.
        Node.GetAllBelow(FoundDrawables, inactive: true);
        // Runs backwards, since RemoveAt shifts the later entries down.
        for (var i = FoundDrawables.Count - 1; i >= 0; i--)
        {
            // A shadow on the unit's own node does not count, or everything below it would be
            // dropped from the list.
            if (FoundDrawables[i].Node.GetAbove<BlobShadow>() is { } shadow && shadow.Node != Node)
                FoundDrawables.RemoveAt(i);
        }

        return FoundDrawables;
    }

    private static bool IsMesh(Drawable drawable) => drawable is MeshDrawable or SkinDrawable;

    /// <summary>
    /// OnEnableAllSubComponents copies IsEnable into Enabled, so both are set together here.
    /// </summary>
    private void SwitchShadow(bool on)
    {
        _shadowObj?.IsEnable = on;
        _shadowObj?.Enabled = on;
    }

    /// <summary>The texture goes by the template's name, so it is right in whichever life it arrives.</summary>
    private void LoadTexture(Material material, string name)
    {
        var folder = IsBuild() ? RES_PATH_TEX_NAME_BUILDING : RES_PATH_TEX_NAME_ARMY;
        ResourceBundleManager.Instance.LoadResource(folder + name, null, typeof(Texture), (loaded, _) =>
        {
            if (loaded is Texture texture)
                material.MainTexture = texture;
        });
    }

    private void LoadMaterial(Drawable renderer, string name)
    {
        var path = $"Models/{(IsBuild() ? "Building" : "Army")}/Materials/{name}.mat";
        if (Repo.IsLoad)
            Repo.Log(ELogType.Load, "ModifyMaterial assetPath=" + path);

        // Noted at the request and compared on arrival: a material asked for in an earlier life
        // must not land on the next one.
        var life = Life;
        ResourceBundleManager.Instance.LoadResource(path, null, typeof(Material), (loaded, _) =>
        {
            if (life != Life || loaded is not Material material)
                return;

            _hasScriptedMaterials = true;
            renderer.Shared = material;
            // The new material lacks the side's keyword and the scene's tint, so the colouring
            // runs again.
            if (!IsForUseSkill)
                ChangeModelTexture(_camp);
        });
    }

    /// <summary>What a script did to the look of one life is not that of the next.</summary>
    private void RestoreMaterials()
    {
        if (!_hasScriptedMaterials)
            return;

        _hasScriptedMaterials = false;
        // An entry may be null, for a mesh that came without a material; it gets null back.
        for (var i = 0; i < childRenderers.Count; i++)
            childRenderers[i].Shared = _loadedMaterials[i];
    }
}
