namespace Meridel;

/// <summary>Values of one type by key; in the file their number, then a record for each.</summary>
internal sealed class RecordSection<T>(Action<ByteBuffer, T> write, Func<ByteBuffer, T> read)
{
    public Dictionary<string, T> Values { get; } = [];

    public T Get(string key, T other) => Values.TryGetValue(key, out var value) ? value : other;

    /// <summary>False when the file ends before the section does.</summary>
    public bool Read(TsBinaryFile file, ByteBuffer record)
    {
        if (!TryNext(file, record))
            return false;

        for (var left = record.ReadInt(); left > 0; left--)
        {
            if (!TryNext(file, record))
                return false;

            Values[record.ReadString()] = read(record);
        }

        return true;
    }

    public bool Write(TsBinaryFile file, ByteBuffer record)
    {
        var count = 0;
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

    // An empty record is no answer either: its length was wrong.
    private static bool TryNext(TsBinaryFile file, ByteBuffer record) => file.ReadFromFile(record) > 0 && record.Length > 0;
}
