/*
 * Checks what the server makes of an account file that was edited by hand. Each test creates
 * guests, so that the server writes the file itself, then changes the text during a restart and
 * looks at who can still sign in and with what. The edit is made in the callback of Restart,
 * before the new server reads the file. A damaged file must be kept aside as ".bad" before new
 * accounts are stored over it.
 */
using System.Text;
using Meridel.Server.Scripted;

namespace Server.Tests;

/// <summary>"accounts.json", as people leave it who have edited it.</summary>
public sealed class AccountFileTests : SteppedServer
{
    private const byte SignedIn = 0, Unknown = 1;

    private string Accounts => Path.Combine(Data, "accounts.json");

    /// <summary>
    /// Comments and trailing commas are accepted. Broken syntax, such as a doubled comma or a
    /// missing end, loses both accounts; a wrong value loses only its own. A misspelt "Cards" loses
    /// neither, yet the file still counts as damaged.
    /// </summary>
    [Theory]
    [InlineData("\"Name\": \"Player 1\",", "\"Name\": \"Zoë\", // it's me", false, SignedIn, SignedIn)]
    [InlineData("\"Experience\": 0", "\"Experience\": 0,,", true, Unknown, Unknown)]
    [InlineData("\"Id\": 1,", "\"Id\": \"one\",", true, Unknown, SignedIn)]
    [InlineData("\"Id\": 1,", "\"Id\": 1, \"\\uD800\": 1,", true, Unknown, SignedIn)] // half a character
    [InlineData("\"Id\": 2,\n    \"Server\"", "\"Id\": 1,\n    \"Server\"", true, SignedIn, Unknown)] // a copy, half adapted
    [InlineData("\"Cards\"", "\"Card\"", true, SignedIn, SignedIn)]
    [InlineData("\n]", ",]", false, SignedIn, SignedIn)]
    [InlineData("\n]", "", true, Unknown, Unknown)]
    public void A_slip_costs_nobody_else_his_account_and_no_game_its_question(
        string correct, string edited, bool isDamaged, byte first, byte second)
    {
        SignInResult[] players = [Guest().Account, Guest().Account];
        var name = Server.Name;
        var text = File.ReadAllText(Accounts).ReplaceLineEndings("\n");
        // Without this check, a change in the file's layout would turn Replace into a no-op, and
        // the test would examine an unedited file.
        Assert.Contains(correct, text);
        text = text.Replace(correct, edited);

        Restart(options =>
        {
            File.WriteAllText(Accounts, text, Encoding.Unicode); // with a byte-order mark
            return options;
        });
        Restart(options => options); // nobody has come, so nothing is stored
        Assert.Equal([first, second], players.Select(SignIn));

        // A new guest is the first reason to store, so only now does the edited text have to be
        // saved from being overwritten.
        Guest();
        Assert.Equal(isDamaged, File.Exists(Accounts + ".bad"));
        if (isDamaged)
            Assert.Equal(text, File.ReadAllText(Accounts + ".bad"));

        Restart(options => options);
        Assert.Equal(name, Server.Name); // by which games know whom to ask before they begin anew
    }

    [Theory]
    [InlineData("\"Decks\": [", "\"Decks\": [ null,")]
    [InlineData("\"Name\": \"Deck 2\"", "\"Name\": null")]
    [InlineData("\"Name\": \"Player 1\"", "\"Name\": 1")]
    [InlineData("\"UnseenEnd\": null", "\"UnseenEnd\": true")]
    [InlineData("\"Cards\": [\n          102,", "\"Cards\": [ \"102\",")]
    public void A_slip_in_an_account_costs_nothing_else_of_it(string correct, string edited)
    {
        var player = GuestWith(104);
        Restart(options =>
        {
            var text = File.ReadAllText(Accounts).ReplaceLineEndings("\n");
            Assert.Contains(correct, text);
            // The changed experience proves that the server read this very file and kept the rest
            // of the account; had it begun the account anew, it would answer 0. Names spoilt by
            // the edit come back as their defaults.
            File.WriteAllText(Accounts, text.Replace(correct, edited).Replace("\"Experience\": 0", "\"Experience\": 25"));
            return options;
        });

        var lobby = Guest(player.Account).Lobby;
        lobby.Send(MsgClientToLobby.IdRequestClinetData);

        Assert.Equal(new InitRoleBaseData("Player 1", 1, 25), lobby.Take(InitRoleBaseData.Id, InitRoleBaseData.Read));
        var decks = lobby.Take(InitCardGroupData.Id, InitCardGroupData.Read).Decks;
        // A slip inside a deck must neither drop the deck nor shift its neighbours, and every deck
        // still has eight cards.
        Assert.Equal(["Deck 1", "Deck 2", "Deck 3"], decks.Select(deck => deck.Name));
        Assert.Equal([104, 101, 102, 103, 111, 112, 121, 122], decks[0].Cards.Select(card => card.Id));
        Assert.All(decks, deck => Assert.Equal(8, deck.Cards.Length));
    }

    private byte SignIn(SignInResult player)
    {
        using var login = new ScriptedLink(Server.LoginPort, Server.Settle);
        // In this class the method SignIn hides the type of that name, so the id has to be reached
        // through the namespace.
        login.Send(Meridel.SignIn.Id, new SignIn(2, player.Account, player.Secret).Write);
        return login.Take(SignInResult.Id, SignInResult.Read).Result;
    }
}
