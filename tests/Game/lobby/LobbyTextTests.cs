/*
 * Checks the game's content files as plain text, without running a script. The language tables
 * become maps from id to text, regular expressions collect the ids that panels and scripts name,
 * and the two are compared.
 */
using System.Text.RegularExpressions;

namespace Game.Tests;

/// <summary>The texts of the lobby, and the scripts and panels that use them.</summary>
public partial class LobbyTextTests
{
    [Fact]
    public void Every_language_has_all_texts_with_the_same_places_for_values()
    {
        var english = Texts("en").ToDictionary(text => text.Key, text => PlacesIn(text.Value));

        foreach (var language in Language.LanguageFileName)
            Assert.All(Texts(language["text_".Length..]), text => Assert.Equal(english[text.Key], PlacesIn(text.Value)));
    }

    [Fact]
    public void Panels_and_scripts_name_texts_that_exist()
    {
        var known = Texts("en").Keys.ToHashSet();
        var panels = ContentFiles.Below("allprefabs/ui", "*.json").SelectMany(file => TextIds().Matches(File.ReadAllText(file)));
        var scripts = ContentFiles.Below("lua/game/ui", "*.lua").Append(ContentFiles.At("lua/game/data/cards.lua"))
            .SelectMany(file => TextNumbers().Matches(File.ReadAllText(file)));

        var used = panels.Concat(scripts).Select(match => int.Parse(match.Groups[1].Value)).ToHashSet();

        // Guards the next check, which would also pass if the patterns found nothing at all.
        Assert.True(used.Count > 40);
        Assert.Empty(used.Except(known));
    }

    // The interpreter walks a whole list to find its length, so this takes ten seconds for 200,000 items.
    [Fact]
    public void No_script_adds_to_a_list_by_its_length()
    {
        var slow = ContentFiles.Below("lua", "*.lua").Where(file => GrowthByLength().IsMatch(File.ReadAllText(file)));

        Assert.Empty(slow);
    }

    /// <summary>
    /// The first three lines are a heading. Columns are split at tabs, and an id that occurs twice
    /// makes ToDictionary throw.
    /// </summary>
    private static Dictionary<int, string> Texts(string language) =>
        File.ReadLines(ContentFiles.At($"language/game/text_{language}.txt")).Skip(3)
            .Select(line => line.Split('\t')).ToDictionary(row => int.Parse(row[0]), row => row[1]);

    /// <summary>
    /// Sorted, since a translation may change the order: "{1} of {0}" and "{0}: {1}" both give
    /// "{0}{1}".
    /// </summary>
    private static string PlacesIn(string text) => string.Concat(Places().Matches(text).Select(match => match.Value).Order());

    [GeneratedRegex(@"\{\d\}")]
    private static partial Regex Places();

    [GeneratedRegex(@"""textID"": (\d+)")]
    private static partial Regex TextIds();

    /// <summary>
    /// Any number from 20000 to 20999 that stands alone counts as the id of a text.
    /// </summary>
    [GeneratedRegex(@"\b(20\d{3})\b")]
    private static partial Regex TextNumbers();

    /// <summary>
    /// Finds forms such as list[#list + 1], with or without blanks.
    /// </summary>
    [GeneratedRegex(@"\[\s*#[\w.]+\s*\+\s*1\s*\]")]
    private static partial Regex GrowthByLength();
}
