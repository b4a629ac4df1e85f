/*
 * Tests how AgentManager finds units by range, side and shape, and how it keeps its register.
 * Find, InCircle and InRectangle wrap its queries and write to one shared list, _found, which each
 * query fills anew; a result must therefore be compared before the next query. Distances are
 * chosen just inside and just outside a limit, so a small change in the geometry shows at once.
 */
namespace Whole.Tests;

public sealed class SearchTests : UnitsOnMeadow
{
    private readonly List<Agent> _found = [];

    private static AgentManager Registry => AgentManager.Instance;

    [Fact]
    public void A_range_reaches_to_the_surface_and_of_equals_the_later_is_nearest()
    {
        var searcher = Standing(0, Pikeman, 0, 10);
        var first = Standing(1, Pikeman, 3, 10);
        var second = Standing(1, Pikeman, -3, 10);
        var castle = Standing(1, Base, 0, 4); // its front is 4.5 m away
        Standing(0, Pikeman, 1, 10);

        // Both soldiers are 3 m away; the one added later is given as the nearest.
        Assert.Same(second, Find(AgentQuery.SearchEnemy(searcher, 4.51f)));
        Assert.Equal([first, second, castle], _found);

        Find(AgentQuery.SearchEnemy(searcher, 4.49f));
        Assert.Equal([first, second], _found);

        // The nearest bodies begin at 3 - 0.35 = 2.65 m.
        Assert.Null(Find(AgentQuery.SearchEnemy(searcher, 2.64f)));

        // A range of 0 sets no limit, so the castle is found again.
        Find(AgentQuery.SearchEnemy(searcher, 0));
        Assert.Equal(3, _found.Count);
    }

    [Fact]
    public void Each_side_finds_its_own_friends_and_enemies()
    {
        var enemy = Standing(1, Pikeman, 0, 8);
        var own = Standing(0, Pikeman, 0, 10);

        Assert.Same(own, Find(AgentQuery.SearchEnemy(enemy, 5)));
        // A search for friends counts the searcher itself, unless IncludeOperator is switched off.
        Assert.Same(enemy, Find(AgentQuery.SearchFriend(enemy, 5)));

        var others = AgentQuery.SearchFriend(enemy, 5);
        others.IncludeOperator = false;
        Assert.Null(Find(others));

        Registry.QueryAgentByPos(new Vector3(0, 0, 7), 5, CampType.Camp2, RelationType.Neutral, _found, out var nearest);
        // Neutral takes both sides. The own unit comes first although it is 3 m away and the enemy
        // 1 m, so the list is not ordered by distance; the nearest has to be read from the out
        // argument.
        Assert.Equal([own, enemy], _found);
        Assert.Same(enemy, nearest);

        Registry.QueryAgentByPos(new Vector3(0, 0, 7), 5, CampType.Camp1, RelationType.Count, _found, out nearest);
        Assert.True(_found.Count == 0 && nearest is null);
    }

    [Fact]
    public void The_unseen_the_invulnerable_the_newborn_the_dead_and_the_disguised_are_not_found()
    {
        Own.Row("npcdata", 4020, like: Archer);
        var searcher = Standing(0, Pikeman, 0, 10);
        Standing(1, Fox, 2, 10);
        Standing(1, Pikeman, -2, 10).Invulnerable = true;
        Standing(1, 4020, 0, -20);
        Hit(Standing(1, Pikeman, 0, 12), 300);
        // Like the fox, the invulnerable and the dead, it is 2 m from the searcher, well within 5,
        // so distance is not what hides them. Unit 4020 is 30 m away.
        var newborn = Battle.Spawn(1, Pikeman, 0, 8);

        Assert.Null(Find(AgentQuery.SearchEnemy(searcher, 5)));
        ExpectError("Disguised unit can not be found ...");

        Until(() => newborn.m_fSinceTimeLogic > 0.1f, "its first moments");
        Assert.Same(newborn, Find(AgentQuery.SearchEnemy(searcher, 5)));
        ExpectError("Disguised unit can not be found ...");
    }

    [Fact]
    public void Circles_and_rectangles_find_the_bodies_that_they_touch()
    {
        var soldier = Standing(1, Pikeman, 0, 10); // radius 0.35
        var wall = Standing(1, Palisade, 0, 4); // 3 by 0.8, turned to lie along z
        wall.Node.Angles = new Vector3(0, 90, 0);

        // The circle's radius and the soldier's add up to 2.35. The turned wall reaches 0.4 in x
        // and 1.5 in z from its centre, up to z = 5.5, so a circle at 6.4 touches it. At (1.2,
        // 6.3) the corner is 0.8 away on each axis but 1.13 in a straight line, and is missed.
        Assert.Equal([soldier], InCircle(2.3f, 10, 2));
        Assert.Empty(InCircle(2.4f, 10, 2));
        Assert.Equal([wall], InCircle(0, 6.4f, 1));
        Assert.Empty(InCircle(1.5f, 4, 1));
        Assert.Equal([wall], InCircle(1, 6.2f, 1)); // 0.6 and 0.7 from the corner
        Assert.Empty(InCircle(1.2f, 6.3f, 1));

        // Here the soldier counts as a square: 4.3 < 4.35 and 0.8 < 0.85 suffice, though the
        // rectangle's corner is 0.42 from his centre. For the wall the limits are 4.4 in x and 2
        // in z.
        Assert.Equal([soldier], InRectangle(4.3f, 10.8f));
        Assert.Empty(InRectangle(4.4f, 10));
        Assert.Empty(InRectangle(0, 10.9f));
        Assert.Equal([wall], InRectangle(4.3f, 5.9f));
        Assert.Empty(InRectangle(4.5f, 4));
        Assert.Empty(InRectangle(0, 6.1f));
    }

    [Fact]
    public void A_registry_names_what_is_added_twice_or_missing_and_can_start_again()
    {
        var unit = Standing(1, Pikeman, 0, 4);
        Registry.Shutdown();
        Registry.AddAgent(unit);
        // While the registry is shut down, adding does nothing.
        Assert.Null(Registry.FindAgentByID(unit.Node.Id));

        Registry.Startup();
        Registry.AddAgent(unit);
        Registry.AddAgent(unit);
        ExpectError($"Add agent failed, duplicate. id:{unit.Node.Id}");
        Assert.Same(unit, Registry.FindAgentByID(unit.Node.Id));

        Registry.RemoveAgent(unit);
        // The second removal misses the unit in both stores, the tree and the full list, and each
        // reports it.
        Registry.RemoveAgent(unit);
        ExpectError("Remove agent from quad tree failed, doesn't exist.");
        ExpectError("Remove agent from all list failed, doesn't exist.");
        Registry.AddAgent(unit); // as the end of the battle expects it
    }

    [Fact]
    public void A_script_searches_round_a_point()
    {
        var unit = Standing(1, Pikeman, 0, 4);

        var answer = Own.Run("""
            local found = {}
            local nearest = AgentManager.Instance:QueryAgentByPos(Vector3(0, 0, 6), 2, CampType.Camp1, RelationType.Opposed, found)
            return #found .. ' ' .. nearest.UnitId
            """);

        Assert.Equal($"1 {unit.UnitId}", answer.ToString());
    }

    private Agent? Find(AgentQuery query)
    {
        Registry.QueryAgent(query, _found, out var nearest);
        return nearest;
    }

    private List<Agent> InCircle(float x, float z, float radius)
    {
        Registry.QueryAgentByCollider(new Vector3(x, 0, z), radius, CampType.Camp1, RelationType.Opposed, _found);
        return _found;
    }

    /// <summary>8 m wide and 1 m deep.</summary>
    private List<Agent> InRectangle(float x, float z)
    {
        // The sizes handed over are halves, 4 and 0.5.
        Registry.QueryAgentByCollider(new Vector3(x, 0, z), 4, 0.5f, CampType.Camp1, RelationType.Opposed, _found);
        return _found;
    }
}
