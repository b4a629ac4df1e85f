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

    [Theory]
    [InlineData("FriendChat.dat", 0, 64)]
    [InlineData("ArmyGroupChat.dat", 0, 4)] // the length of the count
    [InlineData("ArmyGroupChat.dat", 4, 4)] // the count
    [InlineData("ArmyGroupChat.dat", 8, 4)] // the length of a message
    [InlineData("FriendChat.dat", 88, 4)]   // the length of the count of unread ones
    public void A_damaged_file_is_kept(string file, int from, int zeroes)
    {
        ChatStore chat = file == "FriendChat.dat" ? ChatData.Instance : ArmyGroupChatData.Instance;
        ChatData.Instance.AddNewMessageData(Friend);
        for (var i = 0; i < 10; i++)
            chat.SaveChatData(Message(Friend));

        _players.EndFrame();
        var damaged = File.ReadAllBytes(_players.File(Me, file));
        Array.Clear(damaged, from, zeroes);
        File.WriteAllBytes(_players.File(Me, file), damaged);

        chat.ReadChatList();
        _players.World.ExpectError($"ReadChatList Exception:5/{file} is damaged");
        chat.SaveChatData(Message(Other));
        _players.EndFrame();

        Assert.Equal(damaged, File.ReadAllBytes(_players.File(Me, file + ".bad")));
    }

    [Fact]
    public void A_message_too_long_for_the_file_costs_no_other()
    {
        var chat = ArmyGroupChatData.Instance;
        chat.SaveChatData(Message(1));
        chat.SaveChatData(Message(2, new byte[102_397]));
        chat.UpdateChatData(0, Message(3, new byte[102_397]));
        Assert.Equal(1, chat.GetChatCount());
        chat.SaveChatData(Message(4));
        chat.TakeChatData(1)!.WriteBytes(new byte[102_397]);
        chat.SaveChatData(Message(5, new byte[102_396]));
        chat.SaveChatData(ByteBuffer.CreateBigByteBuffer());
        chat.UpdateChatData(0, chat.TakeChatData(0)!);

        chat.ReadChatList();

        Assert.Equal([4, 102_400, 0], Enumerable.Range(0, chat.GetChatCount()).Select(i => chat.TakeChatData(i)!.Length));
        for (var i = 0; i < 3; i++)
            _players.World.ExpectError("Chat message of 102401 bytes not stored");
    }
}
