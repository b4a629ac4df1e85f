namespace Meridel;

/// <summary>Chat messages, the oldest first. Only the scripts know what is in one; each belongs to the store.</summary>
public abstract class ChatStore : RecordStore
{
    private protected readonly List<ByteBuffer> _chatList = [];
    private protected readonly ByteBuffer _tempArray = ByteBuffer.CreateBigByteBuffer();

    private protected ChatStore(string file, string reading) : base(file, "SaveRecordItem", reading) { }

    /// <summary>Called by the scripts once the account is known. False when another program holds the file.</summary>
    public bool ReadChatList() => Read();

    /// <summary>Adds the message, unless it is too long for the file.</summary>
    public void SaveChatData(ByteBuffer buffer)
    {
        if (!Fits(buffer))
            return;

        BeforeChange();
        _chatList.Add(buffer);
        Changed();
    }

    public int GetChatCount() => _chatList.Count;

    /// <summary>Lends the message.</summary>
    public ByteBuffer? TakeChatData(int index) => IsValid(index) ? _chatList[index] : null;

    public void ClearChatData()
    {
        BeforeChange();
        Remove(0, _chatList.Count);
        Changed();
    }

    /// <summary>Keeps the newest ones.</summary>
    public void DeleteChatDataByNum(int maxChatNum)
    {
        BeforeChange();
        var excess = _chatList.Count - Math.Max(maxChatNum, 0);
        if (excess <= 0)
            return;

        Remove(0, excess);
        Changed();
    }

    private protected bool IsValid(int index) => (uint)index < (uint)_chatList.Count;

    private protected static bool Fits(ByteBuffer message)
    {
        if (message.Length <= TsBinaryFile.LongestRecord)
            return true;

        Repo.LogError($"Chat message of {message.Length} bytes not stored, {TsBinaryFile.LongestRecord} is the most");
        return false;
    }

    private protected void Remove(int index, int count)
    {
        for (var i = index; i < index + count; i++)
            Release(_chatList[i]);

        _chatList.RemoveRange(index, count);
    }

    private protected static void Release(ByteBuffer message) => ByteBuffer.DeleteByteBuffer(message);

    private protected override void Clear() => Remove(0, _chatList.Count);

    private protected override bool ReadRecords(TsBinaryFile file)
    {
        if (!file.TryReadCount(_tempArray, out var count))
            return false;

        for (var i = 0; i < count; i++)
        {
            var message = ByteBuffer.CreateBigByteBuffer();
            if (file.ReadFromFile(message) < 1 || file.HasWrongLength)
                return false;

            _chatList.Add(message);
        }

        return true;
    }

    private protected override bool WriteRecords(TsBinaryFile file)
    {
        _chatList.RemoveAll(static message => !Fits(message)); // one may have grown while it was lent
        _tempArray.clear();
        _tempArray.WriteInt(_chatList.Count);
        return file.WriteToFile(_tempArray) && _chatList.TrueForAll(file.WriteToFile);
    }
}
