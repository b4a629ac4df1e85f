/*
 * Keeps private messages and a count of unread ones per friend in one record file. ChatStore holds
 * the messages, and this class appends the counts behind them. Methods that change something call
 * BeforeChange first, which loads the signed-in player's contents if another's are held, and
 * Changed marks them for saving.
 */
namespace Meridel;

/// <summary>Private chats. A message begins with the friend's id.</summary>
public sealed class ChatData : ChatStore
{
    private readonly Dictionary<int, int> _newMessageList = []; // unread messages by friend

    private ChatData() : base("FriendChat.dat", "ChatData ReadChatList") { }

    public static ChatData Instance { get; } = new();

    public Dictionary<int, int> GetChatNewMessage() => _newMessageList;

    /// <summary>Counts one more unread message; written with the next change of the chat.</summary>
    public void AddNewMessageData(int friendId)
    {
        BeforeChange();
        _newMessageList[friendId] = _newMessageList.GetValueOrDefault(friendId) + 1;
    }

    public void ClearChatDataNewMessage(int friendId)
    {
        BeforeChange();
        if (!_newMessageList.ContainsKey(friendId))
            return;

        // The entry stays with a count of 0; only deleting the friend's chat removes it.
        _newMessageList[friendId] = 0;
        Changed();
    }

    public void DeleteChatDataByFriendId(int friendId)
    {
        BeforeChange();
        // Runs backwards because Remove shifts the later messages down, which would make a forward
        // loop skip one.
        for (var i = _chatList.Count - 1; i >= 0; i--)
        {
            _chatList[i].Offset(0);
            if (_chatList[i].ReadInt() == friendId)
                Remove(i, 1);
        }

        _newMessageList.Remove(friendId);
        Changed();
    }

    private protected override void Clear()
    {
        base.Clear();
        _newMessageList.Clear();
    }

    private protected override bool ReadRecords(TsBinaryFile file)
    {
        // Same order as in WriteRecords: messages, number of friends, then one record per friend.
        if (!base.ReadRecords(file) || !file.TryReadCount(_tempArray, out var count))
            return false;

        for (var i = 0; i < count; i++)
        {
            if (file.ReadFromFile(_tempArray) != 2 * sizeof(int))
                return false;

            // The index is evaluated before the right side, so the friend's id is read first, then
            // the count.
            _newMessageList[_tempArray.ReadInt()] = _tempArray.ReadInt();
        }

        return true;
    }

    private protected override bool WriteRecords(TsBinaryFile file)
    {
        if (!base.WriteRecords(file) || !Write(file, _newMessageList.Count))
            return false;

        foreach (var (friend, count) in _newMessageList)
        {
            if (!Write(file, friend, count))
                return false;
        }

        return true;
    }

    /// <summary>
    /// Packs the numbers into one record: one number makes 4 bytes, a pair the 8 that ReadRecords
    /// demands.
    /// </summary>
    private bool Write(TsBinaryFile file, params ReadOnlySpan<int> numbers)
    {
        _tempArray.clear();
        foreach (var number in numbers)
            _tempArray.WriteInt(number);

        return file.WriteToFile(_tempArray);
    }
}
