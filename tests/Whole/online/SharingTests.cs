/*
 * Checks what becomes of a finished battle's replay: shared by code, listed for all, damaged or
 * out of date. The constructor fights and loses a battle before each test, and keeps its key and
 * the units left alive. Watch plays a replay to its end and compares it with them, while Change
 * rewrites the player's own file before it is played. Scripts that answer later leave their result
 * in G.answer, which AwaitAnswer waits for.
 */
namespace Whole.Tests;

public sealed class SharingTests : OnlineGame
{
    private readonly string _key;
    private readonly int[] _army; // of the player, at the end

    public SharingTests()
    {
        FightComputer();
        PlayTroops();
        Run(5.5f); // nobody is born just then
        // The key and the army are both read from the current room, so they must be taken before
        // the way back to the city.
        _key = $"{Room.RoomId}-0";
        Do("Battle.GiveUp()");
        Until(() => Room.IsEnd, "the end");
        _army = UnitsOf(0);
        GoBackToCity();
    }

    [Fact]
    public void A_shared_replay_is_found_by_its_code()
    {
        // G.answer is emptied first, or the wait would end at once on an older answer. A callback
        // that gets nil stores false, because nil means that no answer has come.
        Do("G.answer = nil Replays.Share(Replays.Own()[1], function(code) G.answer = code or false end)");
        AwaitAnswer();
        Do("local code = G.answer G.answer = nil Replays.Fetch(code, function(replay) G.answer = replay or false end)");
        AwaitAnswer();

        var found = Do("return G.answer.name .. ' ' .. G.answer.opponent .. ' ' .. G.answer.outcome").ToString();
        Assert.Equal($"{Client.Instance.Name} Computer {Lost}", found);
        Watch("G.answer");
        Assert.Equal("Rec/filelist_1/x.rec", REC_RecordData.Instance.GetRecordFileName("x", true));

        Do("G.answer = nil Replays.Fetch('00000000', function(replay) G.answer = replay or false end)");
        AwaitAnswer();
        Assert.False(Do("return G.answer").ToBoolean());
    }

    [Fact]
    public void No_sign_of_a_lost_lobby_turns_over_a_replay()
    {
        Server.Faults.Add("silence@33001*");
        Lua("include('Game.Network.Lobby').Reconnect()");
        Run(0.5f);
        Assert.NotNull(Shown("NetWorkBroken/Waiting"));

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(Room.HasCombat, "the replay");
        Assert.Null(Shown("NetWorkBroken/Waiting"));

        // The wait for the lobby below can't end while the server keeps silent.
        Server.Faults.Clear();
        GoBackToCity();
        Until(() => !Lua("return G.session.isLost").ToBoolean(), "the lobby");
    }

    [Fact]
    public void The_latest_battle_is_offered_to_all()
    {
        Do("Replays.Refresh()");
        // The last argument of find asks for plain text. As a pattern, the hyphen in a key such as
        // 7-0 would mean repetition, and any key with a 0 in it would match.
        Settle(() => Do($"local first = Replays.Latest()[1] return first and first.key:find('{_key}', 1, true)").ToBoolean(), "the list");

        Watch("Replays.Latest()[1]");
    }

    /// <summary>
    /// Each row overwrites one byte, at a place counted from the start of its block. Damage in
    /// CreateRoom is refused before the replay begins. In the other blocks it shows only while the
    /// replay runs, which must then end by itself.
    /// </summary>
    [Theory]
    [InlineData(ReplayFileBlockType.CreateRoom, 8, false)] // no such stage
    [InlineData(ReplayFileBlockType.CreateRoom, 8, false, 1)] // the tutorial's
    [InlineData(ReplayFileBlockType.CreateRoom, 15, false)] // more players than bytes
    [InlineData(ReplayFileBlockType.KeyFrame, 3, true)] // no such event
    [InlineData(ReplayFileBlockType.KeyFrame, 1, true)] // half an hour later
    [InlineData(ReplayFileBlockType.Opponent, 3, true)] // a message that has no place there
    [InlineData(ReplayFileBlockType.UpdateUnit, 2, true)]
    public void A_falsified_replay_is_refused_or_ends_with_one_line(ReplayFileBlockType block, int place, bool begins, byte value = 255)
    {
        Falsify(block, place, value);

        Assert.Equal(begins, Do("return Replays.Play(Replays.Own()[1])").ToBoolean());

        Until(() => !begins || Room.Current is { IsEnd: true }, "its end");
        ExpectError(begins ? "Replay damaged" : "refused");
    }

    [Fact]
    public void A_card_that_has_left_the_tables_is_the_only_one_missing()
    {
        Falsify(ReplayFileBlockType.Opponent, 104, 255); // the row of the fourth card

        Assert.True(Do("return Replays.Play(Replays.Own()[1])").ToBoolean());
        Until(() => Room.Current is { IsFighting: true }, "the fight");
        Frame(2);

        // Player 0 loses just the one card, 3 instead of 4, and player 1 keeps all 4.
        Assert.Equal((3, 4), (Room.Current!.GetPlayer(0)!.GetHandCardCount(), Room.Current.GetPlayer(1)!.GetHandCardCount()));
    }

    [Fact]
    public void A_replay_of_an_older_version_is_listed_but_neither_played_nor_shared()
    {
        // Change also overwrites the player's own file, so this one step makes both the listed
        // replay and the shared one old.
        var old = Change(ReplayFileBlockType.Header, header => header.Data.RemoveRange(header.Length - 2, 2)); // it had none
        var packed = new MemoryStream();
        // The player's own file is not packed, but the server's copies are.
        LzmaCompression.Pack(new MemoryStream(old), packed, 1 << 16);
        AtomicFile.Write(Path.Combine(Server.Options.Data, "replays", "CombatShared", "12345678.rec"), packed.ToArray());

        Click("CityPanelBottom/Replays");
        foreach (var button in (string[])["Watch", "Share"])
        {
            Click("ReplayPanel/Line1/" + button);
            Assert.Equal("This battle is from another version of the game.", Shown("TipsType/Text")?.Get<Label>()?.Text);
            // The tip is hidden each time, so that the text left by Watch can't pass for the
            // answer to Share.
            Do("include('Game.UI.TipsType').Hide()");
        }

        Do("G.answer = nil Replays.Fetch('12345678', function(replay) G.answer = replay or false end)");
        AwaitAnswer();
        Assert.False(Do("return Replays.Play(G.answer)").ToBoolean());
    }

    private void Falsify(ReplayFileBlockType block, int place, byte value) => Change(block, bytes => bytes.Span[place] = value);

    /// <summary>
    /// Takes the player's own file apart, lets the caller alter one block in place, and writes the
    /// joined result back over it. The next Replays.Play of that battle meets the change.
    /// </summary>
    private byte[] Change(ReplayFileBlockType block, Action<ByteBuffer> change)
    {
        var blocks = ReplayFile.NewBlocks();
        ReplayFile.Read(new MemoryStream(OwnCopyOf(_key)), blocks);
        change(blocks[(int)block]);
        var file = ReplayFile.Join(blocks);
        File.WriteAllBytes(OwnPath(_key), file);
        return file;
    }

    private void AwaitAnswer() => Settle(() => Do("return G.answer ~= nil").ToBoolean(), "an answer");

    /// <summary>
    /// The argument is script text and is pasted into the call as it stands. It starts in the city
    /// and ends there, so calls can follow one another.
    /// </summary>
    private void Watch(string replay)
    {
        Assert.True(Do($"return Replays.Play({replay})").ToBoolean());
        Until(() => Room.Current is { IsEnd: true }, "its end");
        Assert.Equal(Lost, Outcome);
        Assert.Equal(_army, UnitsOf(0));
        // The first three units are there without any card. A higher number proves that played
        // troops were compared too.
        Assert.Contains(_army, unit => unit > 3);
        GoBackToCity();
    }
}
