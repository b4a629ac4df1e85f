namespace Meridel;

/// <summary>A message that the room or its units write, not a script.</summary>
internal interface IRoomMessage
{
    void Write(ByteBuffer body);
}

internal static class RoomMessages
{
    /// <summary>Writes it into a pooled buffer and sends that.</summary>
    public static void Send<T>(ushort id, in T message) where T : struct, IRoomMessage
    {
        var body = ByteBuffer.CreateByteBuffer(32);
        message.Write(body);
        NetworkManager.Instance.SendMsg(id, body);
        ByteBuffer.DeleteByteBuffer(body);
    }
}
