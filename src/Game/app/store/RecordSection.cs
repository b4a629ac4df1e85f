/*
 * Holds keyed values of one type and turns them into records and back through the two delegates it
 * is given. Read and Write must agree on the layout: a count, then key and value together in each
 * record.
 */
namespace Meridel;

/// <summary>Values of one type by key; in the file their number, then a record for each.</summary>
internal sealed class RecordSection<T>(Action<ByteBuffer, T> write, Func<ByteBuffer, T> read)
{
    public Dictionary<string, T> Values { get; } = [];

    public T Get(string key, T other) => Values.TryGetValue(key, out var value) ? value : other;

    /// <summary>False when the section is damaged; the values before the damage are kept.</summary>
    public bool Read(TsBinaryFile file, ByteBuffer record)
    {
        if (!file.TryReadCount(record, out var count))
            return false;

        for (var i = 0; i < count; i++)
        {
            // A wrong length or an empty record returns 4 with an empty buffer, so the result
            // alone does not reveal it.
            if (file.ReadFromFile(record) < 1 || record.Length == 0)
                return false;

            var (key, value) = (record.ReadString(), read(record));
            if (record.IsShort || record.IsHaveData)
                return false;

            Values[key] = value;
        }

        return true;
    }

    public bool Write(TsBinaryFile file, ByteBuffer record)
    {
        var count = 0;
        // Null values are not written, so they must not count: three keys with one null give 2.
        foreach (var value in Values.Values)
            count += value is null ? 0 : 1;

        record.clear();
        record.WriteInt(count);
        if (!file.WriteToFile(record))
            return false;

        foreach (var (key, value) in Values)
        {
            if (value is null)
                continue;

            record.clear();
            record.WriteString(key);
            write(record, value);
            if (!file.WriteToFile(record))
                return false;
        }

        return true;
    }
}
