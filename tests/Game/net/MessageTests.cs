/*
 * Compares the bytes of the network messages with forms written out by hand. Each row of Messages
 * joins the Write of one message to the Read of its type; the theory writes it, reads it back and
 * writes the result again.
 */
namespace Game.Tests;

public class MessageTests
{
    /// <summary>
    /// 258 is 0x0102 and has two different bytes, so a wrong byte order shows.
    /// </summary>
    private static readonly DeckData Deck = new("Red", [new(258, 1), new(7, 2)]);

    /// <summary>
    /// One byte for the number of cards, then four bytes of id and one of count for each. The
    /// deck's name is left out, because InitCardGroupData has a further byte between the name and
    /// the cards.
    /// </summary>
    private const string DeckForm = "02" + "02010000" + "01" + "07000000" + "02";

    public static TheoryData<Action<ByteBuffer>, Func<ByteBuffer, object>, string> Messages => new()
    {
        { new SignIn(2, "me", "key").Write, b => SignIn.Read(b), "02" + "026D65" + "030000006B6579" },
        {
            new SignInResult(0, 258, "me", "key", "::1", 9161, "go", 513).Write, b => SignInResult.Read(b),
            "00" + "02010000" + "026D65" + "030000006B6579" + "033A3A31" + "C923" + "02000000676F" + "0102"
        },
        { new EnterLobby(258, "go").Write, b => EnterLobby.Read(b), "02010000" + "02000000676F" },
        { new EnterGameResult(1).Write, b => EnterGameResult.Read(b), "01" },
        { new InitRoleBaseData("me", 3, 258).Write, b => InitRoleBaseData.Read(b), "026D65" + "03" + "0201000000000000" },
        { new InitCardData([new(258, 1, 2)]).Write, b => InitCardData.Read(b), "0100" + "02010000" + "01000000" + "02" },
        {
            new InitCardGroupData([Deck, new("B", [])]).Write, b => InitCardGroupData.Read(b),
            "02" + "03526564" + "00" + DeckForm + "0142" + "01" + "00"
        },
        { new SaveDeck(Deck).Write, b => SaveDeck.Read(b), "03526564" + DeckForm },
        { new ChangeGroupCardResult(1, Deck).Write, b => ChangeGroupCardResult.Read(b), "01" + "03526564" + DeckForm },
        { new NotifyCombatDataConfig("x", 600, 1, 0).Write, b => NotifyCombatDataConfig.Read(b), "0178" + "58020000" + "0100" + "0000" },
        { new ApplyCombat(2, -1, "Red", "kr").Write, b => ApplyCombat.Read(b), "02" + "FFFFFFFF" + "03526564" + "026B72" },
        { new CanelCombatApply(CombatRefusal.NoOpponent).Write, b => CanelCombatApply.Read(b), "03" },
    };

    [Theory]
    [MemberData(nameof(Messages))]
    public void A_message_has_its_wire_form(Action<ByteBuffer> write, Func<ByteBuffer, object> read, string form)
    {
        var body = new ByteBuffer();
        write(body);
        Assert.Equal(form, Convert.ToHexString(body.ToArray));

        // Every field is read from where it was written.
        var message = read(body);
        Assert.False(body.IsHaveData);
        var again = new ByteBuffer();
        // The reader returns a plain object, so Write is found by name. Two fields swapped in
        // reading would come out swapped here.
        message.GetType().GetMethod("Write")!.Invoke(message, [again]);
        Assert.Equal(form, Convert.ToHexString(again.ToArray));
    }

    [Fact]
    public void A_list_that_is_longer_than_its_message_is_empty()
    {
        // FF announces 255 cards, which need 1,275 bytes, but only the five bytes of one card
        // follow. The result is no card instead of one, and IsShort tells of the lack.
        var body = new ByteBuffer(Convert.FromHexString("03526564" + "FF" + "0201000001"));

        Assert.Empty(SaveDeck.Read(body).Deck.Cards);
        Assert.True(body.IsShort);
    }
}
