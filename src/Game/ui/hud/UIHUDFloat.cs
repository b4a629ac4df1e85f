using System.Globalization;

namespace Meridel;

/// <summary>Numbers of one kind that pop up over a unit, rise and fade. Each is a copy of this node's first child.</summary>
public sealed class UIHUDFloat : Component, IEveryFrame
{
    private const float Smallest = 0.001f;

    /// <summary>Seconds that the channel stays on after its last number.</summary>
    public float showTime;

    /// <summary>Over a number's age; the rise is in units of the canvas.</summary>
    public Curve offsetCurveY = new(new(0, 0), new(0.15f, 30), new(0.65f, 30), new(1, 60));
    public Curve alphaCurve = new(new(0.5f, 1), new(1, 0));
    public Curve scaleCurve = new(new(0, 0), new(0.25f, 1));

    /// <summary>Above 0 a number pushes the older ones up by this much: 55 on top of 1234 would read 1554.</summary>
    public float lineHeight;

    /// <summary>Takes the channel back when its last number has gone.</summary>
    internal UIHUD? Owner;

    private readonly List<Entry> mList = []; // on show, the oldest first
    private readonly Stack<Entry> mUnused = new();
    private Node? hitText;
    private float _showEndTime, textStay;
    private int counter;

    protected override void OnCreated()
    {
        hitText = Node.ChildCount > 0 ? Node.Child(0) : null;
        textStay = MathF.Max(EndOf(offsetCurveY), MathF.Max(EndOf(alphaCurve), EndOf(scaleCurve)));
    }

    protected override void OnEnabled()
    {
        _showEndTime = Clock.Now + showTime;
        Node.Index = int.MaxValue; // in a crowd the bars would cover the numbers
    }

    protected override void OnDisabled()
    {
        while (mList is [.., var last])
            Delete(last);
    }

    public void Add(int value) => Show(NumberText.Of(value));

    /// <summary>A half goes to the even neighbour.</summary>
    public void Add(float value) => Add((int)MathF.Round(value));

    public void Add(object? value)
    {
        switch (value)
        {
            case int whole: Add(whole); break;
            case float number: Add(number); break;
            case double number: Add((float)number); break;
            default: Show(Convert.ToString(value, CultureInfo.InvariantCulture) ?? ""); break;
        }
    }

    /// <summary>A number on show, still without its text. None when the channel has no text to copy.</summary>
    public Entry? Create()
    {
        if (mUnused.TryPop(out var entry))
        {
            entry.offsetX = Random.Shared.Next(-25, 25);
            entry.offsetY = Random.Shared.Next(1, 30);
        }
        else if (hitText?.Get<Label>() is not null)
        {
            var node = hitText.Clone(Node);
            node.Name = NumberText.Of(counter++);
            entry = new Entry(node.Get<Label>()!)
            {
                stay = textStay,
                offsetX = Random.Shared.Next(-15, 15),
                offsetY = Random.Shared.Next(-20, 30),
            };
        }
        else
        {
            return null;
        }

        entry.time = Clock.Now;
        entry.text.Node.Active = true;
        mList.Add(entry);
        return entry;
    }

    public void Delete(Entry ent)
    {
        if (!mList.Remove(ent))
            return;

        mUnused.Push(ent);
        ent.text.Node.Active = false;
    }

    public void EveryFrame()
    {
        var now = Clock.Now;
        if (_showEndTime <= now)
        {
            Node.Active = false;
            Owner?.Return(this);
        }

        if (offsetCurveY.Keys.Count == 0)
        {
            Repo.LogError("offsetYs is not instance");
            return;
        }

        var lowest = float.NegativeInfinity;
        for (var i = mList.Count - 1; i >= 0; i--)
        {
            var entry = mList[i];
            var (age, text) = (now - entry.time, entry.text);
            if (age > entry.stay)
            {
                Delete(entry);
                continue;
            }

            var y = MathF.Max(offsetCurveY.At(age) + entry.offsetY, lowest);
            if (lineHeight > 0)
                lowest = y + lineHeight;

            text.Color = text.Color with { A = alphaCurve.At(age) };
            text.Node.LocalScale = new Vector3(MathF.Max(scaleCurve.At(age), Smallest));
            text.Node.LocalPosition = new Vector3(entry.offsetX, y, 0);
        }
    }

    private void Show(string number)
    {
        if (!IsRunning || Create() is not { text: var text })
            return;

        _showEndTime = Clock.Now + showTime;
        text.Color = text.Color with { A = 0 };
        text.Text = number;
    }

    private static float EndOf(Curve curve) => curve.Keys is [.., var last] ? last.Time : 0;

    public sealed class Entry(Label label)
    {
        public readonly Label text = label;
        /// <summary>When it appeared, and for how many seconds.</summary>
        public float time, stay;
        /// <summary>So that numbers do not cover each other.</summary>
        public float offsetX, offsetY;

        public UiRect? rectTransform => text.Node.Get<UiRect>();
    }
}
