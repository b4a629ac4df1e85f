/*
 * Steps an index through SpriteFrames and puts each picture on the node's Picture. EveryFrame
 * gathers time while IsPlaying is set and moves one step in the direction of Foward. Pause and
 * Resume only switch that flag, whereas Stop and Rewind also return to the first picture.
 */
namespace Meridel;

/// <summary>Shows pictures one after the other.</summary>
public sealed class UISpriteAnimation : Component, IEveryFrame
{
    private int mCurFrame;
    private float mDelta; // seconds since the last picture

    public float FPS = 5;
    public List<Sprite> SpriteFrames = [];
    public bool Foward = true;

    /// <summary>Plays whenever it is enabled.</summary>
    public bool AutoPlay;
    public bool Loop;

    public int FrameCount => SpriteFrames.Count;

    public bool IsPlaying { get; private set; }

    private Picture? ImageSource => field ??= Node.Get<Picture>();

    public void Play() => Play(forward: true);

    public void PlayReverse() => Play(forward: false);

    public void Pause() => IsPlaying = false;

    public void Resume() => IsPlaying = true;

    public void Stop()
    {
        mCurFrame = 0;
        SetSprite(0);
        IsPlaying = false;
    }

    public void Rewind()
    {
        mCurFrame = 0;
        SetSprite(0);
        Play();
    }

    public void SetSprite(int index)
    {
        // The cast turns a negative index into a huge one, so one comparison rejects both ends,
        // and index 0 of an empty list too.
        if (ImageSource is not { } image || (uint)index >= (uint)FrameCount)
            return;

        image.Sprite = SpriteFrames[index];
        image.SetNativeSize();
    }

    public void EveryFrame()
    {
        if (!IsPlaying || FrameCount == 0)
            return;

        mDelta += Clock.Delta;
        // At 5 FPS a step comes once more than 0.2 seconds have gathered. The excess is dropped,
        // so a slow frame skips no picture.
        if (mDelta <= 1 / FPS)
            return;

        mDelta = 0;
        mCurFrame += Foward ? 1 : -1;
        // Without Loop the last picture stays and the index rests just outside: after 3 pictures
        // it is 3, so PlayReverse begins with picture 2.
        if (mCurFrame < 0 || mCurFrame >= FrameCount)
        {
            IsPlaying = Loop;
            if (!Loop)
                return;

            mCurFrame = mCurFrame < 0 ? FrameCount - 1 : 0;
        }

        SetSprite(mCurFrame);
    }

    protected override void OnEnabled()
    {
        IsPlaying = false;
        if (AutoPlay)
            Play();
    }

    /// <summary>
    /// Goes back to the first picture, so the next enabling starts from there.
    /// </summary>
    protected override void OnDisabled() => Stop();

    private void Play(bool forward)
    {
        Foward = forward;
        IsPlaying = true;
    }
}
