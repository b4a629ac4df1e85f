/*
 * Turns a tween description into a tween that changes one value of this node. Most builders pass a
 * getter and a setter to Change, which hands them to Animate; rotation calls Animate directly,
 * punches use Punch, and typing and the two waiting kinds create their tween themselves. GetTween
 * picks the builder and adds delay, ease and loops afterwards, so a builder supplies only the
 * duration and the step. It returns null when the node lacks the component to be changed.
 */
namespace Meridel;

// One builder for each type. A tween without a start value begins where the element is once its delay is over.
public abstract partial class TweenBase
{
    private Action? _calm; // puts back what punches push away
    private UiRect? rectTrans;

    private UiRect? Rect => rectTrans ??= Node.Get<UiRect>();
    private bool is2D => Rect is not null;
    private Picture? image => field ??= Node.Get<Picture>();
    private Label? text => field ??= Node.Get<Label>();
    private Slider? slider => field ??= Node.Get<Slider>();
    private UiGroup? alphaGroup => field ??= Node.Get<UiGroup>();

    /// <summary>Looks anew whether the node is an element of the interface. Else the first tween does.</summary>
    public void Init() => rectTrans = Node.Get<UiRect>();

    /// <summary>Only counts the time until the node is switched off.</summary>
    public Tween? SetActive(UITweenClass c) => Tween.Create(this, c.duration, _ => { });

    /// <summary>Only counts the time until the node is destroyed.</summary>
    public Tween? SetDestroy(UITweenClass c) => SetActive(c);

    public Tween? SetAlpha(UITweenClass c)
    {
        if (!is2D)
            return null;

        if (c.isUseAlphaGroup)
            return alphaGroup is { } group ? Change(c, () => group.Alpha, value => group.Alpha = value) : null;

        // A picture goes before a text when the node has both.
        UiShape? shape = image is null ? text : image;
        return shape is null ? null : Change(c, () => shape.Color.A, value => shape.Color = shape.Color with { A = value });
    }

    public Tween? SetFillAmount(UITweenClass c)
    {
        if (!is2D || image is not { } picture)
            return null;

        picture.Kind = PictureKind.Filled;
        return Change(c, () => picture.Fill, value => picture.Fill = value);
    }

    public Tween? SetMovePosition(UITweenClass c)
    {
        if (Rect is not { } rect)
            return Change(c, () => Node.LocalPosition, value => Node.LocalPosition = value);

        // The setter below writes only x and y, so the z of the start value reaches the node here
        // alone.
        if (c.isUseFrom)
            Node.Anchored = c.fromVector3;

        return Change(c, () => Node.Anchored, value => rect.Place = new(value.X, value.Y));
    }

    /// <summary>
    /// Each step reads the place anew and replaces only x, which leaves y free for another tween.
    /// </summary>
    public Tween? SetMoveX(UITweenClass c) =>
        Change(c, () => Node.Anchored.X, value => Node.Anchored = Node.Anchored with { X = value });

    public Tween? SetMoveY(UITweenClass c) =>
        Change(c, () => Node.Anchored.Y, value => Node.Anchored = Node.Anchored with { Y = value });

    public Tween? SetPunchPosition(UITweenClass c) => Punch(
        c, is2D ? c.toVector3 with { Z = 0 } : c.toVector3, () => Node.Anchored, value => Node.Anchored = value);

    public Tween? SetPunchRotation(UITweenClass c) =>
        Punch(c, c.toVector3, () => Node.LocalAngles, value => Node.LocalAngles = value);

    public Tween? SetPunchScale(UITweenClass c) =>
        Punch(c, c.toVector3, () => Node.LocalScale, value => Node.LocalScale = value);

    /// <summary>Turns about each axis by the shorter way.</summary>
    public Tween? SetRotation(UITweenClass c) => Animate(
        c, c.fromVector3, () => Node.LocalAngles, value => Node.LocalAngles = value,
        (start, part) => start + part * new Vector3(
            MathF.IEEERemainder(c.toVector3.X - start.X, 360),
            MathF.IEEERemainder(c.toVector3.Y - start.Y, 360),
            MathF.IEEERemainder(c.toVector3.Z - start.Z, 360)));

    public Tween? SetScale(UITweenClass c) => Change(c, () => Node.LocalScale, value => Node.LocalScale = value);

    public Tween? SetSizeDelta(UITweenClass c) => Rect is { } rect
        ? Change(c, () => new Vector3(rect.Extra, 0), value => rect.Extra = new(value.X, value.Y))
        : null;

    public Tween? SetSlider(UITweenClass c) => is2D && slider is { } control
        ? Change(c, () => control.Value, value => control.Value = value)
        : null;

    /// <summary>Types the text letter by letter.</summary>
    public Tween? SetText(UITweenClass c)
    {
        if (!is2D || text is not { } label)
            return null;

        if (c.isUseFrom)
            label.Text = c.fromString ?? "";

        var typed = new TypedText(c.toString ?? "");
        // Speed counts characters, tags included: 30 of them at 10 give a duration of 3. The
        // result stays in the description; a speed of 0 keeps the given duration.
        if (c.useSpeed && c.speed != 0)
            c.duration = (c.toString ?? "").Length / c.speed;

        return Tween.Create(this, c.duration, part => label.Text = typed.Take(part));
    }

    /// <summary>Does nothing: texts change by tweens.</summary>
    public void SetText(string text) { }

    /// <summary>
    /// A single number travels as a vector of three equal parts, of which only x is read back, so
    /// Animate can serve both.
    /// </summary>
    private Tween Change(UITweenClass c, Func<float> get, Action<float> set) => Animate(
        c, new(c.fromFloat), () => new(get()), value => set(value.X), (start, part) => Vector3.Lerp(start, new(c.toFloat), part));

    private Tween Change(UITweenClass c, Func<Vector3> get, Action<Vector3> set) =>
        Animate(c, c.fromVector3, get, set, (start, part) => Vector3.Lerp(start, c.toVector3, part));

    /// <summary>
    /// The last argument computes the value from the start and the share of the way. For a turn
    /// from 350 to 10 degrees it adds the remainder of -340 by 360, which is 20, so the angle runs
    /// on to 370.
    /// </summary>
    private Tween Animate(UITweenClass c, Vector3 from, Func<Vector3> get, Action<Vector3> set, Func<Vector3, float, Vector3> at)
    {
        Vector3? start = null;
        // A given start is applied at once, before the delay has passed.
        if (c.isUseFrom)
        {
            start = from;
            set(from);
        }

        // Without a given start, the first step reads it and later steps keep it; reading it each
        // time would measure from the value just written.
        return Tween.Create(this, c.duration, part => set(at(start ??= get(), part)));
    }

    private Tween Punch(UITweenClass c, Vector3 strength, Func<Vector3> get, Action<Vector3> set)
    {
        Vector3? rest = null;
        _calm += () =>
        {
            if (rest is { } place)
                set(place);
        };
        return Tween.Create(this, c.duration, part =>
        {
            var push = Easing.Punch(part, c.vibrato, c.elasticity);
            set((rest ??= get()) + strength * push);
            // At a push of 0 the element is back at rest, so the place is forgotten and the next
            // step reads it anew. With a rest of 100 and a strength of 20, a push of 0.5 gives
            // 110; a release at that moment puts back 100.
            if (push == 0)
                rest = null;
        });
    }
}
