namespace Game.Tests;

public sealed class ChatDataTests : IDisposable
{
    private const int Me = 5, Friend = 7, Other = 8;

    private readonly Players _players = new();

    public ChatDataTests()
    {
        _players.SignIn(Me);
        ChatData.Instance.ReadChatList();
        ArmyGroupChatData.Instance.ReadChatList();
    }

    public void Dispose() => _players.Dispose();

    private static ByteBuffer Message(int friend, params byte[] text)
    {
        var message = ByteBuffer.CreateBigByteBuffer();
        message.WriteInt(friend);
        message.WriteBytes(text);
        return message;
    }

    [Fact]
    public void Friends_messages_and_unread_counts_have_their_stored_form()
    {
        var chat = ChatData.Instance;
        chat.AddNewMessageData(Friend);
        chat.AddNewMessageData(Friend);
        chat.SaveChatData(Message(Friend, 0xAA, 0xBB));
        chat.SaveChatData(Message(Other));
        _players.EndFrame();

        Assert.Equal(
            "04000000" + "02000000" + "06000000" + "07000000AABB" + "04000000" + "08000000"
            + "04000000" + "01000000" + "08000000" + "07000000" + "02000000",
            _players.Bytes(Me, "FriendChat.dat"));

        chat.ReadChatList();
        Assert.Equal((2, 2), (chat.GetChatCount(), chat.GetChatNewMessage()[Friend]));
        Assert.Equal("07000000AABB", Convert.ToHexString(chat.TakeChatData(0)!.ToArray));
        Assert.Null(chat.TakeChatData(2));
    }

    [Fact]
    public void A_friend_can_be_forgotten_and_old_messages_dropped()
    {
        var chat = ChatData.Instance;
        for (var i = 0; i < 6; i++)
            chat.SaveChatData(Message(i % 3 == 0 ? Friend : Other, (byte)i));

        chat.AddNewMessageData(Friend);
        chat.DeleteChatDataByFriendId(Friend);
        chat.DeleteChatDataByNum(3);
        chat.DeleteChatDataByNum(5);

        Assert.Empty(chat.GetChatNewMessage());
        Assert.Equal([2, 4, 5], Enumerable.Range(0, chat.GetChatCount()).Select(i => chat.TakeChatData(i)!.ToArray[4]));
    }

    [Fact]
    public void Group_messages_are_changed_by_their_place()
    {
        var chat = ArmyGroupChatData.Instance;
        chat.SaveChatData(Message(1));
        chat.SaveChatData(Message(2));
        chat.UpdateChatData(1, Message(3));
        chat.DeleteChatData(0);
        chat.DeleteChatData(1);
        _players.EndFrame();

        Assert.Equal("04000000" + "01000000" + "04000000" + "03000000", _players.Bytes(Me, "ArmyGroupChat.dat"));
    }
}
