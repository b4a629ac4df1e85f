using System.Text.RegularExpressions;

namespace House.Tests;

public partial class SameMathTests
{
    // Beginnings of paths. Of what lies beside them only pictures and sounds depend.
    private static readonly string[] OfTheBattle =
    [
        "Engine/base/", "Engine/motion/Clip", "Engine/paths/", "Engine/space/", "Engine/world/", "Game/app/math/OBB", "Game/battle/",
    ];

    [Fact]
    public void The_battle_takes_its_angles_and_turns_from_SameMath()
    {
        var sources = Path.Combine(ArrowTests.Root, "src");
        var others =
            from file in Directory.EnumerateFiles(sources, "*.cs", SearchOption.AllDirectories)
            let name = Path.GetRelativePath(sources, file).Replace('\\', '/')
            where Array.Exists(OfTheBattle, start => name.StartsWith(start, StringComparison.Ordinal))
            from found in DiffersBetweenMachines().Matches(File.ReadAllText(file))
            select $"{name}: {found.Value}";

        Assert.Empty(others);
    }

    [GeneratedRegex(@"\b(MathF?|float|double)\.(Sin|Cos|SinCos|Tan|Asin|Acos|Atan2?|Exp|Log\w*|Pow|Cbrt|Lerp|\w+Estimate)\b"
        + @"|\b(Vector[234]|Quaternion|Matrix\w+)\.(Lerp|Slerp|Reflect|TransformNormal|CreateFrom(AxisAngle|YawPitchRoll)|CreateRotation\w*|Invert)\b")]
    private static partial Regex DiffersBetweenMachines();
}
