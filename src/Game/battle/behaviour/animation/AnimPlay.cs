/*
 * Passes calls on to the clip player on its own node. Without one, questions answer null, false or
 * 0, and commands do nothing.
 */
namespace Meridel;

/// <summary>Lets scripts play the clips of a thing that is no unit.</summary>
public sealed class AnimPlay : Component
{
    private ClipPlayer? _animEngine;

    /// <summary>
    /// Looked up on first use and then kept; as long as none is found, the next call looks again.
    /// </summary>
    private ClipPlayer? Player => _animEngine ??= Node.Get<ClipPlayer>();

    /// <param name="enterQueue">A clip that is playing begins anew; else it goes on.</param>
    public void CrossFade(string animationName, float fadeLength, float speed, bool enterQueue)
    {
        if (Player is not { } player || player.State(animationName) is not { } state)
        {
            if (Repo.IsLog)
                Repo.LogWarningFormat("[CrossFade] invalid animation [{0}]", animationName);

            return;
        }

        // Battle speed is a whole number of at least 1: a speed of 1.5 at time scale 2 becomes 3,
        // and in a pause stays 1.5.
        speed *= AnimManager.BattleSpeed;
        if (enterQueue && player.IsPlaying(animationName))
        {
            // The speed goes to the state that the restart returns; if it returns null, no speed
            // is set.
            player.FadeAgain(animationName, fadeLength, now: true)?.Speed = speed;
            return;
        }

        // Also reaches a clip that is already playing, which goes on at the new speed.
        state.Speed = speed;
        player.FadeTo(animationName, fadeLength);
    }

    public ClipState? GetAnimationState(string animName) => Player?.State(animName);

    public bool HasAnimationState(string animName) => GetAnimationState(animName) is not null;

    /// <summary>Seconds, whatever the speed; 0 for a missing clip.</summary>
    public float AnimationLength(string animName) => GetAnimationState(animName)?.Length ?? 0;

    public bool IsPlaying() => Player is { IsPlayingAny: true };

    public void Stop()
    {
        if (IsPlaying())
            Player?.Stop();
    }

    public void Stop(string animName)
    {
        if (Player is { } player && player.IsPlaying(animName))
            player.Stop(animName);
    }

    public void Rewind() => Player?.Rewind();

    public void Rewind(string animName) => Player?.Rewind(animName);
}
