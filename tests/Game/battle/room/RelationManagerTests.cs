/*
 * Checks that the relation of two camps is the same from both sides and falls back to Opposed
 * where nothing else is set. The relations come from a stage's flat list or from SetRelation, and
 * InitRelation replaces them all.
 */
namespace Game.Tests;

public sealed class RelationManagerTests
{
    private const RelationType Allied = RelationType.Allied, Opposed = RelationType.Opposed;

    /// <summary>
    /// The list is a 4 by 4 table, row by row, with 1 for allied and 2 for opposed. In 1, 1, 2, 2,
    /// 2 the entry at 1 allies camps 0 and 1, but the one at 4, row 1 and column 0, opposes them
    /// and wins. A camp is allied with itself whatever its entry says.
    /// </summary>
    [Theory]
    [InlineData(new int[0], 0, 1, Opposed)]
    [InlineData(new int[0], 2, 2, Allied)]
    [InlineData(new int[0], -1, -1, Opposed)]
    [InlineData(new[] { 2 }, 0, 0, Allied)]
    [InlineData(new[] { 1, 1, 2, 2, 2 }, 0, 1, Opposed)] // the later entry of a pair wins
    [InlineData(new[] { 1, 2, 2, 2, 1 }, 0, 1, Allied)]
    [InlineData(new[] { 1, 2, 2, 2, 1 }, 0, 2, Opposed)]
    [InlineData(new[] { 1, 0, 2, 2, 0 }, 0, 1, Opposed)] // neutral
    [InlineData(new[] { 1, 2, 2, 2, 1 }, 0, 4, Opposed)] // no camp, though its bit would be that of 1 and 0
    public void Relations_hold_both_ways(int[] list, int one, int other, RelationType expected)
    {
        var config = new StageRelationConfig();
        config.SetRelation([.. list]);

        var relations = new RelationManager(config);

        Assert.Equal((expected, expected), (relations.GetRelation(one, other), relations.GetRelation(other, one)));
    }

    [Fact]
    public void An_alliance_does_not_outlast_its_battle()
    {
        var relations = new RelationManager(null);
        relations.SetRelation(1, 3, Allied);
        Assert.Equal(Allied, relations.GetRelation(3, 1));

        relations.InitRelation(new StageRelationConfig());

        Assert.Equal(Opposed, relations.GetRelation(3, 1));
    }
}
