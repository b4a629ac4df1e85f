namespace Meridel;

/// <summary>The chat of the player's army group.</summary>
public sealed class ArmyGroupChatData : ChatStore
{
    private ArmyGroupChatData() : base("ArmyGroupChat.dat", "ArmyGroupChatData ReadChatList") { }

    public static ArmyGroupChatData Instance { get; } = new();

    public void UpdateChatData(int index, ByteBuffer data)
    {
        BeforeChange();
        if (!IsValid(index) || !Fits(data))
            return;

        // A script may hand back the very message that it was lent.
        if (_chatList[index] != data)
            Release(_chatList[index]);

        _chatList[index] = data;
        Changed();
    }

    public void DeleteChatData(int index)
    {
        BeforeChange();
        if (!IsValid(index))
            return;

        Remove(index, 1);
        Changed();
    }
}
