namespace Benchmarks;

/// <summary>What the scripts of these benchmarks call.</summary>
public sealed class BenchPet
{
    public double Weight = 3;

    public double Height { get; set; } = 4;

    public double Sum(double a, double b) => a + b + Weight;

    public static double Add(double a, double b) => a + b;

    public static double Pick(double a, double b) => a + b;
    public static double Pick(double a) => a;
    public static double Pick(string a, double b) => b;

    /// <summary>Opens the interpreter and makes this class known to it.</summary>
    internal static World Open()
    {
        var folder = Path.GetTempPath();
        var world = new World(new WorldOptions(new HeadlessFront(), [], folder, folder));
        ScriptTypes.Homes.Add((typeof(BenchPet).Assembly, nameof(Benchmarks)));
        return world;
    }
}
