namespace Meridel.Server;

/// <summary>What the game's battles are made of: the same text in all games that show the same battle.</summary>
internal readonly record struct GameVersion(string Fingerprint)
{
    public const ushort Id = 20061;

    /// <summary>The answer when somebody whose game has another one looks for an opponent, too. It has no body.</summary>
    public const ushort OtherId = 25400;

    public void Write(ByteBuffer body) => body.WriteString(Fingerprint);

    public static GameVersion Read(ByteBuffer body) => new(body.ReadString());
}
