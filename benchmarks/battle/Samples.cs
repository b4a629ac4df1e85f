namespace Benchmarks;

/// <summary>One figure for each frame. A player feels the slowest frames, which a mean hides.</summary>
internal sealed class Samples
{
    private readonly List<double> _values = [];

    public int Count => _values.Count;

    public double Median => Within(0.5);

    public double Mean => _values.Average();

    public double Most => _values.Max();

    public void Add(double value) => _values.Add(value);

    /// <summary>The figure that this share of the frames stays within.</summary>
    public double Within(double share) => _values.Order().ElementAt((int)(_values.Count * share));

    public override string ToString() => $"median {Median:F2}, mean {Mean:F2}, 99 % {Within(0.99):F2}, most {Most:F2}";
}
