/*
 * Checks that GameParam, FormulaParam and HirelingParam take their values from script modules, and
 * what they hold when a value is missing. Each test registers a script under the name that the
 * class reads, calls its Load and looks at the static results. Those outlive a test, so Dispose
 * empties the lists and hit effect totals before it closes the scripts.
 */
namespace Game.Tests;

public sealed class GameCfgTests : IDisposable
{
    private readonly TestScripts _scripts = new();

    public void Dispose()
    {
        GameParam.AttributeCalcDifficulty.Clear();
        FormulaParam.C26.Clear();
        ParticleManager.ClearHitEffectTotal();
        _scripts.Dispose();
    }

    [Fact]
    public void Parameters_come_from_scripts_or_keep_their_defaults()
    {
        _scripts.Add("game.config.gameparam", """
            Stage = { SearchTargetInter = 0.5 }
            AttributeCalc = { C1 = 0.1, C2 = 200, Difficulty = { 1, 1.5, 2 } }
            NetManager = { SyncUnitDamageHp = 900 }
            HitEffectLimit = {
              Count = 3,
              Limit_1 = { Name = "", Count = 1 },
              Limit_2 = { Name = "Hit_Spark", Count = 3 },
              Limit_3 = { Name = "Blast" },
            }
            """);

        GameParam.Load();

        Assert.Equal((0.5f, 200f, 900), (GameParam.StageSearchTargetInterval, GameParam.AttributeCalcC2, GameParam.SyncUnitDamageHp));
        Assert.Equal([1, 1.5f, 2], GameParam.AttributeCalcDifficulty);
        Assert.Equal((15f, 0.99f), (GameParam.MaxAllowDelay, GameParam.KeyFrameInterval));
        Assert.Equal((18f, 0), (GameParam.FpsManager_FpsBenchmarkValue, GameParam.BattleReportMaxCount));
        // Limit_1 has an empty name and Limit_3 has no count, so neither limits anything and all
        // five effects are accepted. Only Hit_Spark stops, at its count of 3.
        Assert.Equal((5, 3, 5), (ShownOfFive(""), ShownOfFive("Hit_Spark"), ShownOfFive("Blast")));

        // The predicate has a side effect: an accepted effect adds to a static total, which is why
        // Dispose clears the totals.
        static int ShownOfFive(string effect) => Enumerable.Range(0, 5).Count(_ => ParticleManager.AddHitEffect(effect, uUnitId: 1));
    }

    [Fact]
    public void Missing_formula_constants_are_zero_and_logged()
    {
        // Each constant equals its own number, so a mix-up of two would show. C25 is left out, and
        // C26 is a list.
        var constants = string.Join('\n', Enumerable.Range(1, 24).Select(i => $"C{i} = {i}"));
        _scripts.Add("game.config.formula", $"{constants}\nC26 = {{ 4, 5 }}");

        FormulaParam.Load();

        _scripts.World.ExpectError("Load:::fail::name is :::C25");
        Assert.Equal((1f, 13f, 24f, 0f), (FormulaParam.C1, FormulaParam.C13, FormulaParam.C24, FormulaParam.C25));
        Assert.Equal([4, 5], FormulaParam.C26);
    }

    [Theory]
    [InlineData(1, 1, 0, -1.5f)]
    [InlineData(2, 2, 3, 4)]
    [InlineData(2, 3, 8, 8)] // no such place
    [InlineData(3, 1, 8, 8)] // the formation is not there
    [InlineData(4, 1, 8, 8)]
    [InlineData(0, 1, 8, 8)]
    public void A_place_in_a_formation_is_two_of_its_numbers(int formation, int place, float x, float z)
    {
        // The script promises three formations but defines two. Loading therefore logs form_3 in
        // every case, whichever formation is asked for.
        _scripts.Add("game.config.hirelingparam", """
            PetFormRangeSq, PetFightRangeSq, PetFormRangeRunSq = 2.25, 1225, 9
            PetExpressRangeSq, PetFastRangeSq, PetFormRadian = 2025, 25, 0.7854
            FORMATION = { num = 3, form_1 = { 0, -1.5 }, form_2 = { 1, 2, 3, 4 } }
            """);
        HirelingParam.Load();
        _scripts.World.ExpectError("Load:::fail::name is :::FORMATION.form_3");

        var position = new Vector3(8, 8, 8);
        // Place p takes the numbers 2p - 1 and 2p of its formation as x and z, so place 2 of
        // form_2 is (3, 4) and place 3 would need a fifth number. Without such a place the vector
        // stays as it was, and y is kept in any case.
        HirelingParam.GetPos(formation, place, ref position);

        Assert.Equal(new Vector3(x, 8, z), position);
    }
}
