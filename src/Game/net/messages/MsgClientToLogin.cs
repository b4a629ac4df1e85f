namespace Meridel;

/// <summary>What the client sends to the login server.</summary>
public static class MsgClientToLogin
{
    public const ushort IdBegin = 32000;
    public const ushort IdEnd = 33000;
}
