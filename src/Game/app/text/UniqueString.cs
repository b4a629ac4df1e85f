namespace Meridel;

/// <summary>One shared instance for equal texts.</summary>
public static class UniqueString
{
    private static readonly Dictionary<string, string> m_strings = [];

    /// <summary>Removable texts are forgotten at the next change of scene; the others stay for the whole run.</summary>
    public static string? Intern(string? str, bool removable)
    {
        if (str is null)
            return null;

        if (IsInterned(str) is { } known)
            return known;

        if (!removable)
            return string.Intern(str);

        m_strings.Add(str, str);
        return str;
    }

    public static string? IsInterned(string? str) =>
        str is null ? null : string.IsInterned(str) ?? m_strings.GetValueOrDefault(str);

    public static void Clear() => m_strings.Clear();
}
