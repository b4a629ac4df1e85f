/*
 * Reports a fault unless the settings hold exactly three decks of eight different, open cards. Run
 * settles the outer shape through ReadDecks, then compares each deck with the ids of the open
 * cards. It says nothing when the settings file or the card table cannot be found.
 */
using System.Text.Json;

namespace Meridel.Content;

/// <summary>The server deals the first decks of the settings as they stand.</summary>
internal static class DeckCheck
{
    private const string Key = "FirstDecks";
    private const int Decks = 3, DeckSize = 8;

    public static void Run(Sources sources, Tables tables, Faults faults)
    {
        if (sources.Find(Builder.SettingsFile) is not { } file || tables.Find(Kind.Card.Place) is null)
            return;

        using var settings = ObjectReader.Parse(file.Bytes);
        if (!settings.RootElement.TryGetProperty(Key, out var list) || ReadDecks(list) is not { Length: Decks } decks)
        {
            faults.Add(file, $"needs \"{Key}\": {Decks} lists of {DeckSize} cards");
            return;
        }

        var open = tables.Rows<SBaseCardData>(Kind.Card.Place).Where(card => card.IsOpen == 1).Select(card => card.IDCard).ToHashSet();
        for (var i = 0; i < Decks; i++)
        {
            // Intersect drops repeats: eight entries with one card twice give 7 and are refused.
            // The length is tested as well, since nine entries with one repeat would still give 8.
            if (decks[i].Length != DeckSize || decks[i].Intersect(open).Count() != DeckSize)
                faults.Add(file, $"{Key}/{i}: needs {DeckSize} different cards that are open in {Kind.Card.Place}");
        }
    }

    private static int[][]? ReadDecks(JsonElement list)
    {
        try
        {
            return list.Deserialize<int[][]>();
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
