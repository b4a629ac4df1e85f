namespace Play.Tests;

/// <summary>A place on the screen, and the colour that it has while it can be used: what lies under a veil is darker.</summary>
internal readonly record struct Spot(string Name, int X, int Y, int Color)
{
    private const int Gold = 0xddb250, DarkGold = 0xc99b33, Wood = 0x65442b, Card = 0x4b3423, Ink = 0x4a3020, Green = 0x5b8c46;

    public static readonly Spot
        Play = new("Play", 640, 606, Gold),
        Cards = new("Cards", 360, 641, Gold),
        Options = new("Options", 1218, 54, Gold),
        Yes = new("Yes", 690, 450, Gold), // in all questions

        Frost = new("Frost in the collection", 398, 234, Card),
        IntoDeck = new("Into the deck", 900, 617, Gold),
        LastInDeck = new("Last card of the deck", 788, 616, Card),
        Saved = new("The deck is stored", 575, 487, Green),
        CloseCards = new("Close the cards", 1215, 46, Ink),

        German = new("German", 330, 402, DarkGold),
        GermanChosen = German with { Color = Wood },
        SignOut = new("Sign out", 880, 570, Gold),
        CloseOptions = new("Close the options", 1155, 81, Ink);
}
