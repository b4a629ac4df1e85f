namespace Meridel.Server;

internal enum UploadResult : byte { GoOn, Stored, Refused }

/// <summary>The answer to a slice of a replay. With the last one comes the code under which others find it.</summary>
internal readonly record struct UploadAnswer(UploadResult Result, string Code)
{
    public const ushort Id = MsgLobbyToClient.IdUploadCombatResult;

    public void Write(ByteBuffer body)
    {
        body.WriteByte((byte)Result);
        body.WriteString(Code);
    }

    public static UploadAnswer Read(ByteBuffer body) => new((UploadResult)body.ReadByte(), body.ReadString());
}
