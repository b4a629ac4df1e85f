using System.Collections;

namespace Meridel;

/// <summary>Plays the logo of the first scene once, then hands over to the movie. Any key or click goes on at once.</summary>
public sealed class MRLLogoAnimation : Component, IClipEvents
{
    private const float MostSeconds = 3; // for a clip that never ends

    public PlayMV? m_MvPlayer;
    public StateAnimator? m_Animtor;
    /// <summary>Played at the clip's event "Sound".</summary>
    public SoundSource? m_AudioSource;

    private bool HasPlayed => m_Animtor?.Progress >= 1;

    void IClipEvents.ClipEvent(string name, object? argument)
    {
        if (name == "Sound")
            m_AudioSource?.Play();
    }

    protected override void OnCreated() => m_Animtor?.Enabled = false;

    protected override void OnStarted()
    {
        Node.LocalScale = Vector3.Zero;
        Run(Play());
    }

    private IEnumerator Play()
    {
        yield return null; // the first frame is a long one

        Node.LocalScale = Vector3.One;
        m_Animtor?.Enabled = true;
        m_Animtor?.Fire("Play");
        if (GameSetting.Instance.PauseSound)
            m_AudioSource?.Mute = true;

        var end = Clock.RealNow + MostSeconds;
        while (!HasPlayed && !Input.AnyPressed && Clock.RealNow < end)
            yield return null;

        m_MvPlayer?.StartToPlayMv();
    }
}
