using System.Globalization;

namespace Meridel;

/// <summary>A version of the game's resources, such as 1.2.3-beta+7. Only the three numbers order versions.</summary>
public sealed class ClientVersion : IComparable, ICloneable, IComparable<ClientVersion>, IEquatable<ClientVersion>
{
    // What stands between the parts.
    private const char CharDot = '.', CharMinus = '-', CharPlus = '+', CharColon = ':';

    private readonly string m_strVersion = "";

    public ClientVersion() { }

    /// <summary>What stands before a colon does not count. A text that is no version gives one that is not valid.</summary>
    public ClientVersion(string? strVersion)
    {
        Major = Minor = Revision = -1;
        if (string.IsNullOrEmpty(strVersion))
            return;

        var numbers = strVersion.Trim();
        numbers = numbers[(numbers.IndexOf(CharColon) + 1)..];
        if (!CutOff(CharMinus, ref numbers, out var preRelease))
            return;

        string build;
        if (preRelease.Contains(CharPlus))
        {
            if (!CutOff(CharPlus, ref preRelease, out build))
                return;
        }
        else
        {
            if (!CutOff(CharPlus, ref numbers, out build))
                return;

            if (build.Length > 0)
                preRelease = "";
        }

        if (numbers.Split(CharDot, StringSplitOptions.RemoveEmptyEntries) is not [var first, var second, var third]
            || !IsNumber(first, out var major) || !IsNumber(second, out var minor) || !IsNumber(third, out var revision))
            return;

        (Major, Minor, Revision, PreRelease, Build) = (major, minor, revision, preRelease, build);
        m_strVersion = MakeText();
    }

    public ClientVersion(int nMajor, int nMinor, int nReversion, string strPreRelease = "", string strBuild = "")
    {
        (Major, Minor, Revision, PreRelease, Build) = (nMajor, nMinor, nReversion, strPreRelease, strBuild);
        m_strVersion = MakeText();
    }

    public int Major { get; }
    public int Minor { get; }
    public int Revision { get; }
    public string PreRelease { get; } = "";
    public string Build { get; } = "";

    public bool Valid => m_strVersion.Length > 0;

    /// <summary>As players see it.</summary>
    public string AppVersion => $"V{Major}.{Minor}.{Revision}";

    /// <summary>As the network layer sends it.</summary>
    internal string Numbers => $"{Major}.{Minor}.{Revision}";

    /// <summary>Empty for a version that is not valid.</summary>
    public override string ToString() => m_strVersion;

    public int CompareTo(object? cObj) => CompareTo((ClientVersion?)cObj);

    public object Clone() => new ClientVersion(Major, Minor, Revision, PreRelease, Build);

    public int CompareTo(ClientVersion? cOther) =>
        cOther is null ? 1 : (Major, Minor, Revision).CompareTo((cOther.Major, cOther.Minor, cOther.Revision));

    /// <summary>Stricter than ==: the texts behind the numbers count too.</summary>
    public bool Equals(ClientVersion? cOther) =>
        cOther is not null && CompareTo(cOther) == 0 && PreRelease == cOther.PreRelease && Build == cOther.Build;

    public override bool Equals(object? cObj) => Equals(cObj as ClientVersion);

    /// <summary>From the top: 4 bits of the first number, 8 of each other one, 6 of each text's hash.</summary>
    public override int GetHashCode() => (Major & 0xF) << 28 | (Minor & 0xFF) << 20 | (Revision & 0xFF) << 12
        | (PreRelease ?? "").GetHashCode() & 0xFC0 | (Build ?? "").GetHashCode() & 0x3F;

    public static bool operator ==(ClientVersion? left, ClientVersion? right) => left is null ? right is null : left.CompareTo(right) == 0;
    public static bool operator !=(ClientVersion? left, ClientVersion? right) => !(left == right);
    public static bool operator <(ClientVersion? left, ClientVersion? right) => Present(left).CompareTo(right) < 0;
    public static bool operator <=(ClientVersion? left, ClientVersion? right) => Present(left).CompareTo(right) <= 0;
    public static bool operator >(ClientVersion? left, ClientVersion? right) => right < left;
    public static bool operator >=(ClientVersion? left, ClientVersion? right) => right <= left;

    private static ClientVersion Present(ClientVersion? version) => version ?? throw new ArgumentNullException("Left");

    private string MakeText()
    {
        if (Major < 0 || Minor < 0 || Revision < 0)
            return "";

        var preRelease = string.IsNullOrEmpty(PreRelease) ? "" : CharMinus + PreRelease;
        return Numbers + preRelease + (string.IsNullOrEmpty(Build) ? "" : CharPlus + Build);
    }

    // The text may have one such part; two of them make it no version.
    private static bool CutOff(char separator, ref string text, out string part)
    {
        part = "";
        if (!text.Contains(separator))
            return true;

        if (text.Split(separator, StringSplitOptions.RemoveEmptyEntries) is not [var head, var tail])
            return false;

        (text, part) = (head, tail.Trim());
        return true;
    }

    private static bool IsNumber(string text, out int number) =>
        int.TryParse(text.Trim(), NumberStyles.None, CultureInfo.InvariantCulture, out number);
}
