/*
 * Keeps a player's values in four typed sections (int, float, string, long) that the RecordStore
 * base reads and writes as one file. The static methods all work on the single Instance, and bools
 * live in the int section. Each setter ends in Set, which refuses long keys, calls BeforeChange,
 * skips values that are already there, and calls Changed only after a real change. ReadRecords and
 * WriteRecords walk the sections in one fixed order, and that order is the layout of the file.
 */
using System.Text;

namespace Meridel;

/// <summary>Values that belong to the player rather than to the machine. Each type has its own keys.</summary>
public sealed class UserPrefsData : RecordStore
{
    private const int LongestText = 255; // bytes, as the file can hold them

    private readonly RecordSection<int> _dataIntDict = new((record, value) => record.WriteInt(value), record => record.ReadInt());
    private readonly RecordSection<float> _dataFloatDict = new((record, value) => record.WriteFloat(value), record => record.ReadFloat());
    private readonly RecordSection<string?> _dataStringDict = new(
        (record, value) => record.WriteString(value!), record => record.ReadString());
    private readonly RecordSection<long> _dataLongDict = new((record, value) => record.WriteInt64(value), record => record.ReadInt64());
    /// <summary>
    /// One scratch buffer for all sections, in both directions, so they have to be read or written
    /// one after another.
    /// </summary>
    private readonly ByteBuffer _tempArray = ByteBuffer.CreateBigByteBuffer();

    private UserPrefsData() : base("User.data", "Save UserData", "UserPrefsData ReadUserPrefsData") { }

    public static UserPrefsData Instance { get; } = new();

    public static void SetInt(string key, int value) => Set(Instance._dataIntDict, key, value);
    /// <summary>
    /// Shares its keys with SetInt: true is stored as 1, false as 0. GetBool takes only 1 for true,
    /// so a 2 stored by SetInt reads as false.
    /// </summary>
    public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);
    public static void SetFloat(string key, float value) => Set(Instance._dataFloatDict, key, value);
    public static void SetLong(string key, long value) => Set(Instance._dataLongDict, key, value);

    /// <summary>Null is forgotten at the end of the program.</summary>
    public static void SetString(string key, string? value)
    {
        // Null counts as an empty text and passes. The key is tested first, so a key that is too
        // long is logged once and never quoted in the message about the text. After a refusal the
        // old value stays.
        if (!Fits(key, "A key") || !Fits(value ?? "", $"The text of {key}"))
            return;

        Set(Instance._dataStringDict, key, value);
    }

    public static int GetInt(string key, int defaultValue = 0) => Instance._dataIntDict.Get(key, defaultValue);
    public static bool GetBool(string key, bool defaultValue = false) => GetInt(key, defaultValue ? 1 : 0) == 1;
    public static float GetFloat(string key, float defaultValue = 0) => Instance._dataFloatDict.Get(key, defaultValue);
    public static string? GetString(string key, string? defaultValue = null) => Instance._dataStringDict.Get(key, defaultValue);
    public static long GetLong(string key, long defaultValue = 0) => Instance._dataLongDict.Get(key, defaultValue);

    /// <summary>
    /// True when at least one type knows the key, whatever type the caller has in mind.
    /// </summary>
    public static bool HasKey(string key) =>
        Instance._dataIntDict.Values.ContainsKey(key) || Instance._dataFloatDict.Values.ContainsKey(key)
        || Instance._dataStringDict.Values.ContainsKey(key) || Instance._dataLongDict.Values.ContainsKey(key);

    public static void DeleteKey(string key)
    {
        // Comes before the lookup, as in Set, so that the lookup judges by the contents
        // BeforeChange leaves.
        Instance.BeforeChange();
        if (!HasKey(key))
            return;

        // The same key may stand in several sections, since setting an int does not remove a
        // string. Remove ignores a section without the key.
        Instance._dataIntDict.Values.Remove(key);
        Instance._dataFloatDict.Values.Remove(key);
        Instance._dataStringDict.Values.Remove(key);
        Instance._dataLongDict.Values.Remove(key);
        Instance.Changed();
    }

    public static void DeleteAll()
    {
        Instance.BeforeChange();
        Instance.Clear();
        Instance.Changed();
    }

    /// <summary>Called by the scripts once the account is known. False when another program holds the file.</summary>
    public bool ReadUserPrefsData() => Read();

    private protected override void Clear()
    {
        _dataIntDict.Values.Clear();
        _dataFloatDict.Values.Clear();
        _dataStringDict.Values.Clear();
        _dataLongDict.Values.Clear();
    }

    /// <summary>
    /// Has to keep the order of WriteRecords. The first section that fails ends the reading, and
    /// the later ones are not touched.
    /// </summary>
    private protected override bool ReadRecords(TsBinaryFile file) =>
        _dataIntDict.Read(file, _tempArray) && _dataFloatDict.Read(file, _tempArray)
        && _dataStringDict.Read(file, _tempArray) && _dataLongDict.Read(file, _tempArray);

    private protected override bool WriteRecords(TsBinaryFile file) =>
        _dataIntDict.Write(file, _tempArray) && _dataFloatDict.Write(file, _tempArray)
        && _dataStringDict.Write(file, _tempArray) && _dataLongDict.Write(file, _tempArray);

    private static void Set<T>(RecordSection<T> section, string key, T value)
    {
        if (!Fits(key, "A key"))
            return;

        Instance.BeforeChange();
        // Only a stored value can count as equal: setting 0 under a new key still stores it, and
        // HasKey is true from then on.
        if (section.Values.TryGetValue(key, out var old) && EqualityComparer<T>.Default.Equals(old, value))
            return;

        section.Values[key] = value;
        Instance.Changed();
    }

    // The text itself stays out of the log: long ones are often tokens.
    private static bool Fits(string text, string what)
    {
        // Counts UTF-8 bytes, not characters: 85 Chinese characters of three bytes each make 255
        // and fit, 86 make 258 and do not.
        if (Encoding.UTF8.GetByteCount(text) <= LongestText)
            return true;

        Repo.LogError($"{what} is not stored, it is longer than {LongestText} bytes");
        return false;
    }
}
