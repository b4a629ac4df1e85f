/*
 * Checks the store of owned cards and decks against a small table of three cards. Owned cards are
 * grouped by kind, while decks form a list of their own and are found by name. Entries() shows a
 * deck as pairs of card and count, in the order in which the deck keeps them.
 */
using static Meridel.ENUM_TABLE_TYPE;

namespace Game.Tests;

public sealed class CardDataTests : IDisposable
{
    private readonly TestWorld _world = new();
    private readonly CardData _cards = new();

    /// <summary>
    /// Cards 101 and 103 share cost 3 and differ in their order, so that the sorting test can tell
    /// the second sort key from the first.
    /// </summary>
    public CardDataTests() => TestTables.Load(ENUM_TABLE_BASE_CARD,
        Card(101, CardType.Human, cost: 3, order: 2),
        Card(102, CardType.Human, cost: 1, order: 5),
        Card(103, CardType.Skill, cost: 3, order: 1));

    public void Dispose() => _world.Dispose();

    [Fact]
    public void An_owned_card_is_stored_once()
    {
        // Both ways of storing create a missing card and overwrite one that is there: the count of
        // 101 ends as 5, not 2 + 5 = 7.
        _cards.AddBaseCardData(101, 2, 1);
        _cards.AddBaseCardData(101, 5, 3);
        _cards.UpdateBaseCard(103, 1, 2);
        _cards.UpdateBaseCard(103, 4, 6);

        Assert.Equal((5, 3), (_cards.GetBaseCardCount(101), _cards.GetBaseCard(101)!.TechLevel));
        Assert.Equal((4, 6), (_cards.GetBaseCardCount(103), _cards.GetBaseCard(103)!.TechLevel));
        Assert.Equal([CardType.Human, CardType.Skill], _cards.BaseCardMap.Keys.Select(kind => (int)kind));
        Assert.False(_cards.IsExistBaseCard(102));
    }

    [Fact]
    public void A_card_without_a_record_cannot_be_owned()
    {
        _cards.UpdateBaseCard(999, 1, 1);
        _cards.AddBaseCardData(999, 1, 1);
        // The message says that base card 999 is not valid.
        _world.ExpectError("无效的基础卡，基础卡ID：999");

        Assert.Equal(0, _cards.GetBaseCardCount(999));
        Assert.Empty(_cards.BaseCardMap);
    }

    [Fact]
    public void Owned_cards_are_cleared_without_the_decks()
    {
        _cards.AddBaseCardData(101, 2, 1);
        _cards.AddCardGroupData("A");

        _cards.ClearBaseCard();
        Assert.Equal((false, 1), (_cards.IsExistBaseCard(101), _cards.CardGroupList.Count));

        _cards.ClearAllCardData();
        Assert.Empty(_cards.CardGroupList);
    }

    [Fact]
    public void Copies_of_a_card_share_one_entry_until_the_last_is_gone()
    {
        _cards.AddCardGroupData("A");
        _cards.AddCardGroupItemData("A", 101, 2);
        // The counts add up in one entry, 2 + 1 = 3. Each delete below takes a single copy, and
        // the entry goes when the last one does.
        _cards.AddCardGroupItemData("A", 101, 1);
        Assert.Equal([(101, 3)], Entries("A"));

        _cards.DeleteBaseCardGroupItemData("A", 101);
        Assert.Equal([(101, 2)], Entries("A"));

        _cards.DeleteBaseCardGroupItemData("A", 101);
        _cards.DeleteBaseCardGroupItemData("A", 101);
        Assert.Empty(Entries("A"));
    }

    [Fact]
    public void An_entry_without_copies_is_removed_too()
    {
        _cards.AddCardGroupData("A");
        // An entry may be stored with count 0. A delete must then remove it rather than count down
        // below zero.
        _cards.AddCardGroupItemData("A", 101, 0);

        _cards.DeleteBaseCardGroupItemData("A", 101);

        Assert.Empty(Entries("A"));
    }

    [Fact]
    public void A_deck_is_in_order_of_cost_with_unknown_cards_last()
    {
        _cards.AddCardGroupData("A");
        foreach (var card in (int[])[998, 101, 997, 103, 102])
            _cards.AddCardGroupItemData("A", card, 1);

        // Cost comes first, then the order column: 102 costs 1, and of the two at cost 3, 103 has
        // order 1 and 101 order 2. Cards without a record keep the order in which they were added.
        Assert.Equal([(102, 1), (103, 1), (101, 1), (998, 1), (997, 1)], Entries("A"));
        // Costs map to numbers of cards; 998 and 997 have no known cost and are not counted.
        Assert.Equal(new Dictionary<int, int> { [1] = 1, [3] = 2 }, _cards.GetCardGroupCardNum("A"));
    }

    [Fact]
    public void The_use_of_a_card_is_its_most_in_one_deck()
    {
        _cards.AddCardGroupData("A");
        _cards.AddCardGroupData("B");
        _cards.AddCardGroupItemData("A", 101, 2);
        _cards.AddCardGroupItemData("B", 101, 3);

        // The highest count in a single deck is wanted, so 2 and 3 give 3, not 5. A card in no
        // deck gives 0.
        Assert.Equal((3, 0), (_cards.GetBaseCardUseCount(101), _cards.GetBaseCardUseCount(102)));
    }

    [Fact]
    public void A_new_deck_replaces_one_of_its_name_but_a_renamed_one_does_not()
    {
        _cards.AddCardGroupData("A");
        _cards.AddCardGroupItemData("A", 101, 1);
        _cards.AddCardGroupData("B");
        // The old "A" is dropped with its cards, and an empty one joins at the end, which moves
        // "A" behind "B".
        _cards.AddCardGroupData("A");
        Assert.Equal(["B", "A"], _cards.CardGroupList.Select(deck => deck.CardGroupName));
        Assert.Empty(Entries("A"));

        // The new name comes first, the old one second. Two decks may then share a name, and a
        // lookup finds the first of them.
        _cards.ChangeCardGroupName("B", "A");
        Assert.Equal(["B", "B"], _cards.CardGroupList.Select(deck => deck.CardGroupName));
        Assert.Same(_cards.CardGroupList[0], _cards.GetCardGroup("B"));
    }

    [Fact]
    public void A_missing_deck_has_no_costs()
    {
        // A missing deck logs an error and gives an empty result, not null.
        Assert.Empty(_cards.GetCardGroupCardNum("A"));
        _world.ExpectError("group is null");
    }

    // 18 columns lie between the cost and the order.
    private static string Card(int id, int type, int cost, int order) =>
        $"{id}\t{type}\t0\t{cost}{string.Concat(Enumerable.Repeat("\t0", 18))}\t{order}";

    private IEnumerable<(int, int)> Entries(string deck) =>
        _cards.GetCardGroup(deck)!.GroupItemList.Select(item => (item.BaseCardId, (int)item.BaseCardCount));
}
