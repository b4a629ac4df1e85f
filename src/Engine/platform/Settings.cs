namespace Engine;

/// <summary>
/// Key-value settings of this player on this machine. They work before any start-up call and are saved at quit.
/// Any thread may use them, so that a crash report can be kept from wherever the crash was. Who asks first gets an
/// IOException when another program holds their file: without them the game would begin anew, so it ends.
/// </summary>
public static class Settings
{
    private static readonly Lock Gate = new();
    private static readonly HashSet<string> Protected = [];
    private static Dictionary<string, object>? _values; // int, float or string
    private static bool _changed;
    private static bool _isUnread; // the file was damaged, and holds more than could be read

    static Settings() => AppDomain.CurrentDomain.ProcessExit += (_, _) => Save();

    public static bool Has(string key)
    {
        lock (Gate)
            return Load().ContainsKey(key);
    }

    /// <summary>A value of another kind counts as missing.</summary>
    public static int Get(string key, int other) => Find(key) is int value ? value : other;

    /// <summary>A whole number will do: in a file that was edited by hand it may have lost its group.</summary>
    public static float Get(string key, float other) => Find(key) switch { float value => value, int value => value, _ => other };

    public static string Get(string key, string other) => Find(key) as string ?? other;

    public static void Set(string key, int value) => Store(key, value);

    public static void Set(string key, float value) => Store(key, value);

    public static void Set(string key, string value) => Store(key, value ?? ""); // scripts have no text, too

    public static void Delete(string key)
    {
        lock (Gate)
            _changed |= Load().Remove(key);
    }

    /// <summary>From now on this value is encrypted on disk.</summary>
    public static void Protect(string key)
    {
        lock (Gate)
            _changed |= Protected.Add(key) && Load().ContainsKey(key);
    }

    /// <summary>The last saving has found no room.</summary>
    public static bool IsDiskFull { get; private set; }

    /// <summary>False when something is not on the disk yet.</summary>
    public static bool Save()
    {
        lock (Gate)
        {
            if (!_changed)
                return true;

            var fault = SettingsFile.Write(App.DataFolder, _values!, Protected, keepOld: _isUnread);
            IsDiskFull = StoredFile.IsDiskFull(fault);
            if (fault is null)
                _changed = _isUnread = false;

            return !_changed;
        }
    }

    /// <summary>The data folder is about to change.</summary>
    internal static void Leave()
    {
        lock (Gate)
        {
            Save();
            _values = null;
            _changed = false;
        }
    }

    private static object? Find(string key)
    {
        lock (Gate)
            return Load().GetValueOrDefault(key);
    }

    private static void Store(string key, object value)
    {
        lock (Gate)
        {
            var values = Load();
            if (values.TryGetValue(key, out var old) && old.Equals(value))
                return;

            values[key] = value;
            _changed = true;
        }
    }

    private static Dictionary<string, object> Load()
    {
        if (_values is not null)
            return _values;

        var faults = new List<string>();
        _values = SettingsFile.Read(App.DataFolder, Protected, faults);
        _isUnread = faults.Count > 0;

        // Only now: whoever hears of them may use the settings.
        foreach (var fault in faults)
            EngineLog.Write(LogKind.Error, fault);

        return _values;
    }
}
