namespace Engine;

/// <summary>Key-value settings of this player on this machine. They work before any start-up call.</summary>
public static class Settings
{
    public static bool Has(string key) => throw null!;
    public static int Get(string key, int other) => throw null!;
    public static float Get(string key, float other) => throw null!;
    public static string Get(string key, string other) => throw null!;
    public static void Set(string key, int value) => throw null!;
    public static void Set(string key, float value) => throw null!;
    public static void Set(string key, string value) => throw null!;
    public static void Delete(string key) => throw null!;
    public static void Save() => throw null!;
    /// <summary>From now on this value is encrypted on disk.</summary>
    public static void Protect(string key) => throw null!;
}
