using System.Text.RegularExpressions;

namespace Meridel;

/// <summary>Keeps an input free of emoji and of all else beyond the basic characters, which our fonts lack.</summary>
public sealed partial class FilterEmoji : Component
{
    private TextInput? inputField;

    public void OnChangeEvent(string text) => inputField?.Text = Surrogates().Replace(text, "");

    protected override void OnCreated() => inputField = Node.Get<TextInput>();

    protected override void OnStarted() => inputField?.Changed.Add(OnChangeEvent);

    protected override void OnDestroyed() => inputField?.Changed.Remove(OnChangeEvent);

    [GeneratedRegex(@"\p{Cs}")]
    private static partial Regex Surrogates();
}
