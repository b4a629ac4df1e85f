/*
 * Runs the ripples in five slots, each with its own shader properties and its own time left.
 * StartHeatDistortion takes over the main camera's picture if nothing ripples yet, picks a slot
 * and writes its values. EveryFrame counts the slots down and, when the longest time has run out,
 * calls StopHeatDistortion, which gives the picture back. m_bStart is true between those two
 * moments, and a borrowed texture is held only then. Initialize must have succeeded before.
 */
namespace Meridel;

/// <summary>
/// Ripples the picture around up to five places. While any does, the main camera draws into a texture, and the camera
/// of this node shows that on a grid as large as the screen, whose shader bends it. At other times it costs nothing.
/// </summary>
public sealed partial class PzHeatDistortionCheap : Component, IEveryFrame
{
    public const int POSITION_COUNT = 5;
    public const string USED_NAME = "HeatDistortion(Cheap)";
    public const string LAYER_NAME = "HeatDistortionCheap";
    public const string SHADER_PATH_NAME = "Hidden/Meridel/PostProcess/HeatDistortion(Cheap)";

    private const int m_nRtDepthBuffer = 24;

    /// <summary>The shader has each once for every slot, with its number behind.</summary>
    public enum ShaderPropertyName
    {
        /// <summary>
        /// The names are used as text for the shader's properties, so renaming one here cuts its
        /// link. Max is their count and must stay last.
        /// </summary>
        _StartPos, _CurrentTime, _Amplitude, _AmplitudeDumpSpeed, _Frequency, _Speed,
        _ColorTint, _ColorTintIntensity, _ColorTintDumpScale, Max,
    }

    private static readonly int[] m_aShaderPropertyName = FindProperties();

    private readonly float[] m_aEffectExistTimeForPosition = new float[POSITION_COUNT]; // seconds left
    /// <summary>
    /// Seconds until the last ripple ends, when the picture is given back.
    /// </summary>
    private float m_fEffectExistTime;
    private bool m_bStart;

    /// <summary>
    /// False before Initialize has run, as _drawsOnTextures is only filled there.
    /// </summary>
    public bool IsSupport() => m_cMaterial.Exists() && m_cMaterial.Shader.IsSupported && _drawsOnTextures;

    /// <summary>False when nothing ripples for it. A sixth source takes the place of the one that would end first.</summary>
    public bool StartHeatDistortion(Vector3 vStartWorldPos, float fExistTime, float fAmplitude, float fAmplitudeDumpSpeed,
        float fFrequency, float fSpeed, Color cColorTint, float fColorTintIntensity, float fColorTintDumpScale)
    {
        // TakeOverPicture stands last because it borrows a texture and redirects the camera;
        // nothing may be taken when an earlier check fails.
        if (!m_bInitialize || !IsSupport() || !m_cMainCamera.Exists() || (!m_bStart && !TakeOverPicture()))
            return false;

        var slot = NextSlot();
        var place = new Vector4(m_cMainCamera.ToScreen(vStartWorldPos), 1);
        // The main camera has its target by now, so the point is scaled from the texture's pixels
        // to the screen's. With a texture 512 wide on a screen of 1920 the factor is 3.75, and x
        // 100 becomes 375.
        if (m_cMainCamera.Target is { } smaller)
            place *= new Vector4(App.ScreenSize.X / smaller.Width, App.ScreenSize.Y / smaller.Height, 1, 1);

        // The time passed on is the moment of the start and is not updated afterwards.
        UpdateMaterialProperty(m_cMaterial, slot, m_cRenderTexture, place, Clock.SceneTime, fAmplitude, fAmplitudeDumpSpeed,
            fFrequency, fSpeed, cColorTint, fColorTintIntensity, fColorTintDumpScale);
        m_aEffectExistTimeForPosition[slot] = fExistTime;
        // A short ripple must not cut a longer one off: with 3 seconds left, a new one of 1 second
        // leaves it at 3.
        m_fEffectExistTime = MathF.Max(m_fEffectExistTime, fExistTime);
        return true;
    }

    public void EveryFrame()
    {
        if (!m_bStart)
            return;

        for (var slot = 0; slot < POSITION_COUNT; slot++)
        {
            // By reference, so that the subtraction reaches the array. A slot at zero is skipped,
            // which means SwitchOff runs once for it, in the frame where its time ends.
            ref var left = ref m_aEffectExistTimeForPosition[slot];
            if (left > 0 && (left -= Clock.Delta) <= 0)
                SwitchOff(slot);
        }

        m_fEffectExistTime -= Clock.Delta;
        if (m_fEffectExistTime <= 0)
            StopHeatDistortion();
    }

    private bool TakeOverPicture()
    {
        if (m_useTemporaryRenderTexture)
            m_cRenderTexture = RenderTarget.Borrow(m_nRtWidth, m_nRtHeight, m_nRtDepthBuffer);

        // The pattern fails for null as well as for a texture that is not made, and the cameras
        // are then left as they were.
        if (m_cRenderTexture is not { IsMade: true })
            return false;

        m_cMainCamera!.Target = m_cRenderTexture;
        m_cLocalCamera!.Enabled = m_bStart = true;
        return true;
    }

    /// <summary>
    /// A free slot wins at once. Otherwise the shortest time left decides: with 2, 0.5, 3, 1 and 4
    /// seconds the answer is slot 1.
    /// </summary>
    private int NextSlot()
    {
        var left = m_aEffectExistTimeForPosition;
        var soonest = 0;
        for (var slot = 0; slot < POSITION_COUNT; slot++)
        {
            if (left[slot] <= 0)
                return slot;

            if (left[slot] < left[soonest])
                soonest = slot;
        }

        return soonest;
    }

    private void StopHeatDistortion()
    {
        // OnDisabled and OnResized call this too, perhaps when nothing ripples. After a failed
        // Initialize the material and cameras below may be null.
        if (!m_bStart)
            return;

        // The material and the camera let go of the texture before it is given back, since it is
        // not this component's from then on.
        m_cMaterial!.MainTexture = null;
        m_cMainCamera!.Target = null;
        m_cLocalCamera!.Enabled = m_bStart = false;
        if (m_useTemporaryRenderTexture)
        {
            m_cRenderTexture?.GiveBack();
            m_cRenderTexture = null;
        }

        ResetEffectExistTime();
    }

    private void ResetEffectExistTime()
    {
        m_fEffectExistTime = 0;
        for (var slot = 0; slot < POSITION_COUNT; slot++)
            SwitchOff(slot);
    }

    private void SwitchOff(int slot)
    {
        m_aEffectExistTimeForPosition[slot] = 0;
        // Only the start time is cleared; the slot's other values stay until the next ripple there
        // writes over them.
        m_cMaterial!.Set(IdOf(slot, ShaderPropertyName._CurrentTime), 0f);
    }

    private static void UpdateMaterialProperty(Material? material, int slot, Texture? texture, Vector4 place, float time,
        float amplitude, float damping, float frequency, float speed, Color tint, float tintIntensity, float tintDamping)
    {
        if (material is null)
        {
            Repo.LogError("PzHeatDistortion: You should give a material!");
            return;
        }

        if (slot is < 0 or >= POSITION_COUNT)
        {
            Repo.LogError("PzHeatDistortion: Position update index overflows!");
            return;
        }

        // Without a texture the material keeps the one it has.
        if (texture is not null)
            material.MainTexture = texture;

        material.Set(IdOf(slot, ShaderPropertyName._StartPos), place);
        material.Set(IdOf(slot, ShaderPropertyName._CurrentTime), time);
        material.Set(IdOf(slot, ShaderPropertyName._Amplitude), amplitude);
        material.Set(IdOf(slot, ShaderPropertyName._AmplitudeDumpSpeed), damping);
        material.Set(IdOf(slot, ShaderPropertyName._Frequency), frequency);
        material.Set(IdOf(slot, ShaderPropertyName._Speed), speed);
        material.Set(IdOf(slot, ShaderPropertyName._ColorTint), tint);
        material.Set(IdOf(slot, ShaderPropertyName._ColorTintIntensity), tintIntensity);
        material.Set(IdOf(slot, ShaderPropertyName._ColorTintDumpScale), tintDamping);
    }

    private static int[] FindProperties()
    {
        const int PerSlot = (int)ShaderPropertyName.Max;
        var ids = new int[POSITION_COUNT * PerSlot];
        // The slot's number follows the name. With nine properties a slot, index 0 is _StartPos0
        // and index 10 is _CurrentTime1.
        for (var i = 0; i < ids.Length; i++)
            ids[i] = Shader.Id($"{(ShaderPropertyName)(i % PerSlot)}{i / PerSlot}");

        return ids;
    }

    /// <summary>
    /// Must match the layout that FindProperties builds: _Speed of slot 2 is at 2 * 9 + 5 = 23.
    /// </summary>
    private static int IdOf(int slot, ShaderPropertyName name) =>
        m_aShaderPropertyName[slot * (int)ShaderPropertyName.Max + (int)name];
}
