namespace Play.Tests;

/// <summary>What players do on their way through the game.</summary>
internal static class Road
{
    private const string OwnBirths = "birthsOf(Room.Current.LocalPlayerId)";

    public static void SignIn(this PlayedGame game)
    {
        game.Press("LoginLobby/Play");
        game.PlaceOf("CityPanelBottom/Cards");
    }

    /// <summary>A card comes into the deck, another goes out, and the server stores that.</summary>
    public static void ChangeDeck(this PlayedGame game)
    {
        var before = game.Ask("deck()");
        game.Press("CityPanelBottom/Cards");
        game.Press("CardPanel/Collection/Card142");
        game.Press("CardPanel/Use");
        game.Press("CardPanel/Slot8");
        game.Expect("CardPanel/Saved");
        game.Press("CardPanel/Back");
        Assert.DoesNotContain("142", before);
        Assert.Contains("142", game.Ask("deck()"));
    }

    /// <summary>A new player's first fight is the tutorial. He skips it, and asks again.</summary>
    public static void ChooseOpponent(this PlayedGame game, string opponent)
    {
        game.Press("CityPanelBottom/Fight");
        game.Press("GuidePanel/Skip");
        game.Press("CityPanelBottom/Fight");
        game.Press($"GameBattlePanel/{opponent}");
    }

    public static void AwaitFight(this PlayedGame game) => game.Until("Room.HasCombat() and shown('UIBattleScene/Hand')");

    /// <summary>Drags the first unit card that he can pay for onto the board, and waits for the server to take it.</summary>
    public static void PlayCard(this PlayedGame game, float x, float z)
    {
        game.Until("playableCard()");
        var (card, born) = (game.Ask("playableCard()"), game.Ask(OwnBirths));
        game.Drag(game.PlaceOf($"UIBattleScene/Hand/Card{card}"), game.GroundAt(x, z));
        game.Until($"{OwnBirths} > {born}");
    }

    /// <summary>Sends one card after the other. No card is waited for: the end of the fight takes them away.</summary>
    public static void AttackUntil(this PlayedGame game, string condition, float x, float z) => Wait.For(
        () => game.Is(condition),
        condition,
        () =>
        {
            var card = game.Ask("playableCard() and placeOf('UIBattleScene/Hand/Card' .. playableCard())");
            if (char.IsDigit(card[0]))
                game.Drag(Place.Parse(card), game.GroundAt(x, z));
        });

    /// <summary>1 won, 2 lost, 3 draw.</summary>
    public static int AwaitResult(this PlayedGame game)
    {
        game.Expect("ResultPanel/Back");
        return (int)game.Number("include('Game.Data.Battle').Result().outcome");
    }
}
