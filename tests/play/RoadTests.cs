namespace Play.Tests;

public class RoadTests
{
    // The lower part of the panel: the deck's cards, with their names.
    private static readonly Area Deck = new(80, 470, 765, 190);

    [Fact]
    public void Guest_finds_his_deck_and_his_language_again()
    {
        using var computer = new Computer("road", withServer: true);
        byte[] deck;
        using (var game = computer.StartGame())
        {
            game.Press(Spot.Play);

            game.Press(Spot.Options);
            game.Press(Spot.German);
            game.Expect(Spot.GermanChosen);
            game.Press(Spot.CloseOptions);

            game.Press(Spot.Cards);
            game.ChangeDeck();
            game.Press(Spot.CloseCards);

            game.Press(Spot.Cards);
            deck = game.LookAt(Deck);

            game.PressEscape();
            game.Expect(Spot.Cards);
            game.PressEscape();
            game.Press(Spot.Yes);
            game.ExpectEnd();
        }

        using (var game = computer.StartGame())
        {
            game.Press(Spot.Play);
            game.Press(Spot.Cards);
            game.ExpectLook(Deck, deck);
            game.Press(Spot.CloseCards);

            game.Press(Spot.Options);
            game.Expect(Spot.GermanChosen);
            game.Press(Spot.SignOut);
            game.Press(Spot.Yes);
            game.Expect(Spot.Play);
            game.Close();
        }
    }
}
