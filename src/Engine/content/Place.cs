/*
 * Links each step to its parent, so text is joined only when a message needs it; Root adds
 * nothing, giving "children/2" without a leading slash.
 */
namespace Engine;

/// <summary>Where in a file something stands, for messages: "children/2/components/0".</summary>
internal sealed record Place(Place? Parent, string Step)
{
    public static readonly Place Root = new(null, "");

    public Place At(string step) => new(this, step);
    public Place At(int index) => new(this, index.ToString(System.Globalization.CultureInfo.InvariantCulture));

    public override string ToString() =>
        Parent is null || Parent.Parent is null ? Step : $"{Parent}/{Step}";
}
