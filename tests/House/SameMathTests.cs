/*
 * Searches the sources that decide a battle, C# and Lua alike, for maths functions whose last
 * digits may differ between machines. It reads plain text, so a mention in a comment counts too,
 * and each find is listed with its file.
 */
using System.Text.RegularExpressions;

namespace House.Tests;

public partial class SameMathTests
{
    // Beginnings of paths. Of what lies beside them only pictures and sounds depend.
    private static readonly string[] OfTheBattle =
    [
        "src/Engine/base/", "src/Engine/motion/Clip", "src/Engine/paths/", "src/Engine/space/", "src/Engine/world/",
        "src/Game/app/math/OBB", "src/Game/battle/", "content/lua/game/room/",
    ];

    [Fact]
    public void The_battle_takes_its_angles_and_turns_from_SameMath()
    {
        string[] sources = ["src", "content/lua"];
        var others =
            from folder in sources
            from file in Directory.EnumerateFiles(Path.Combine(ArrowTests.Root, folder), "*", SearchOption.AllDirectories)
            let name = Path.GetRelativePath(ArrowTests.Root, file).Replace('\\', '/')
            where Array.Exists(OfTheBattle, start => name.StartsWith(start, StringComparison.Ordinal))
            from found in DiffersBetweenMachines().Matches(File.ReadAllText(file))
            select $"{name}: {found.Value}";

        Assert.Empty(others);
    }

    /// <summary>
    /// The word boundary in front lets SameMath.Sin pass while Math.Sin is found. Case matters: the
    /// lower-case math is the library of Lua. A new function of this kind must be added here to be
    /// noticed.
    /// </summary>
    [GeneratedRegex(@"\b(MathF?|float|double)\.(Sin|Cos|SinCos|Tan|Asin|Acos|Atan2?|Exp|Log\w*|Pow|Cbrt|Lerp|\w+Estimate)\b"
        + @"|\bmath\.(sin|cos|tan|asin|acos|atan|exp|log)\b"
        + @"|\b(Vector[234]|Quaternion|Matrix\w+)\.(Lerp|Slerp|Reflect|TransformNormal|CreateFrom(AxisAngle|YawPitchRoll)|CreateRotation\w*|Invert)\b")]
    private static partial Regex DiffersBetweenMachines();
}
