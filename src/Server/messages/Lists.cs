namespace Meridel.Server;

/// <summary>In a message a list is a count of one byte, and as many items.</summary>
internal static class Lists
{
    public static void WriteList<T>(this ByteBuffer body, IReadOnlyCollection<T> items, Action<T> write)
    {
        body.WriteByte(checked((byte)items.Count));
        foreach (var item in items)
            write(item);
    }

    /// <summary>Ends where the message does, which then counts as short.</summary>
    public static T[] ReadList<T>(this ByteBuffer body, Func<ByteBuffer, T> read)
    {
        var items = new List<T>();
        for (int count = body.ReadByte(); items.Count < count && !body.IsShort;)
            items.Add(read(body));

        return [.. items];
    }
}
