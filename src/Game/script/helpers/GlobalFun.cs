using System.Globalization;
using System.Text;

namespace Meridel;

/// <summary>Small helpers for units, timers of the lobby and scripts.</summary>
public static class GlobalFun
{
    /// <summary>By ENUM_SING_PLACE.</summary>
    public static readonly string[] szBoneName = BoneNames();

    // Game texts behind the numbers of a remaining time.
    private const int Day = 10007, Hour = 10008, Minute = 10009, Second = 10010, Ended = 10011;

    public static bool IsTarget64Bit => Environment.Is64BitProcess;

    /// <summary>Puts the names of the bones back, should a script have changed them.</summary>
    public static void InitData() => BoneNames().CopyTo(szBoneName, 0);

    public static string GetBoneNameBySingPlace(int eSingPlace) =>
        eSingPlace >= 0 && eSingPlace < szBoneName.Length ? szBoneName[eSingPlace] : "";

    /// <summary>Looks through active nodes only.</summary>
    public static Node? GetBoneTransformBySingPlace(Node? BodyObj, int eSingPlace)
    {
        var name = GetBoneNameBySingPlace(eSingPlace);
        return BodyObj.Exists() && name.Length > 0 ? FindActive(BodyObj!, name) : null;
    }

    /// <summary>Puts one onto the other, without an offset or turn.</summary>
    public static void CombinObj(Node? Parent, Node? Children)
    {
        if (!Parent.Exists() || !Children.Exists())
            return;

        Children!.SetParent(Parent, keepWorld: false);
        Children.LocalPosition = Vector3.Zero;
        Children.LocalRotation = Quaternion.Identity;
    }

    public static string FormatRemainingTime(int seconds) => FormatRemainingTime(seconds, "", "");

    /// <summary>The colours go before each number and each unit.</summary>
    public static string FormatRemainingTime(int seconds, string timeColor, string textColor)
    {
        if (seconds <= 0)
            return Language.String(Ended);

        var text = new StringBuilder();
        Add(seconds / 86400, Day);
        Add(seconds / 3600 % 24, Hour);
        Add(seconds / 60 % 60, Minute);
        Add(seconds % 60, Second);
        return text.ToString();

        void Add(int count, int unit)
        {
            if (count <= 0)
                return;

            text.Append(timeColor).Append(count.ToString(CultureInfo.InvariantCulture));
            text.Append(textColor).Append(Language.String(unit));
        }
    }

    /// <summary>The unit is a player's base.</summary>
    public static bool IsStockadeJidi(int nExcelID) => nExcelID is >= 800 and <= 999;
    public static bool IsStockadeJidiType(int nExcelID) => IsStockadeJidi(nExcelID);

    public static bool IsToday(int year, int month, int day)
    {
        var today = TimeProvider.System.GetLocalNow();
        return (year, month, day) == (today.Year, today.Month, today.Day);
    }

    private static string[] BoneNames() =>
    [
        "Body", "Head", "Hand_L", "Hand_R", "Foot_L", "Foot_R", "HitPos_1", "HitPos_2",
        "BodyGun1", "BodyGun2", "Muzzle1", "Muzzle2", "Propeller",
    ];

    private static Node? FindActive(Node node, string name)
    {
        if (node.Name == name)
            return node;

        for (var i = 0; i < node.ChildCount; i++)
        {
            var child = node.Child(i);
            if (child.Active && FindActive(child, name) is { } found)
                return found;
        }

        return null;
    }
}
