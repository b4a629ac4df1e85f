namespace Meridel;

/// <summary>Shrinks the effects in the interface together with it on screens that are narrower than 16:9.</summary>
public sealed class UIParticleScale : Component
{
    private const float m_DesignWidth = 1920, m_DesignHeight = 1080, m_DesignScale = m_DesignWidth / m_DesignHeight;

    private readonly List<ScaleData> m_ScaleDataList = [];
    private float m_ScreenScale, m_ScaleFactor;

    /// <summary>An effect as the template has it.</summary>
    private readonly record struct ScaleData(Emitter particleSystem, float startSpeed, float startSize, float lengthScale);

    public void Init()
    {
        var emitters = new List<Emitter>();
        Node.GetAllBelow(emitters);
        m_ScaleDataList.Clear();
        foreach (var emitter in emitters)
            m_ScaleDataList.Add(new(emitter, emitter.Speed, emitter.Size, emitter.Stretch));

        m_ScreenScale = App.ScreenSize.X / App.ScreenSize.Y;
        m_ScaleFactor = m_ScreenScale / m_DesignScale;
    }

    /// <param name="isRef">Whatever the screen. Each time the place where particles begin shrinks once more.</param>
    public void SetScale(bool isRef)
    {
        foreach (var data in m_ScaleDataList)
        {
            if (!data.particleSystem.Exists())
                continue;

            if (isRef || m_ScreenScale < m_DesignScale)
                Scale(data, m_ScaleFactor);
            else if (m_ScreenScale - m_DesignScale > 0.0001f)
                Scale(data, 1);
        }
    }

    protected override void OnStarted()
    {
        Init();
        SetScale(false);
    }

    private static void Scale(in ScaleData data, float factor)
    {
        // It begins anew, or particles of both sizes would fly about.
        var emitter = data.particleSystem;
        emitter.Node.Active = false;
        emitter.Size = data.startSize * factor;
        emitter.Stretch = data.lengthScale * factor;
        emitter.ShapeSize *= factor;
        if (emitter.Look != ParticleLook.Mesh)
            emitter.Speed = data.startSpeed * factor;

        emitter.Node.Active = true;
    }
}
