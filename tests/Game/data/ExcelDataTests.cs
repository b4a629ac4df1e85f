/*
 * Loads the table files of the content folder into DataTableManager and checks that they are
 * complete, pass TableCheck and hold certain rows. The constructor loads them anew for each test,
 * after the TestWorld field has been set up.
 */
using System.Runtime.CompilerServices;

namespace Game.Tests;

/// <summary>The tables that the game ships.</summary>
public sealed class ExcelDataTests : IDisposable
{
    private readonly TestWorld _world = new();

    public ExcelDataTests()
    {
        foreach (var file in Files())
            DataTableManager.Instance.LoadTable(Path.GetFileNameWithoutExtension(file), File.ReadAllBytes(file));
    }

    // An error line while a table loads fails the test here.
    public void Dispose() => _world.Dispose();

    [Fact]
    public void Every_table_is_there_and_sound()
    {
        // The enum gives the expected names, less "text", for which no file may be there. Both
        // sides are sorted because a directory listing promises no order.
        var names = Enum.GetValues<ENUM_TABLE_TYPE>().Select(table => CTableDataMng.TableName(table)!).Except(["text"]).Order();

        Assert.Equal(names, Files().Select(Path.GetFileNameWithoutExtension).Order());
        Assert.Empty(Files().SelectMany(file => TableCheck.FaultsOf(Path.GetFileNameWithoutExtension(file), File.ReadAllBytes(file))));
    }

    [Fact]
    public void Scripts_get_each_card_once()
    {
        var ids = CreateCardData.GetBaseCardData().ConvertAll(card => card.IDCard);

        Assert.Contains(101, ids);
        Assert.Equal(TableTool.GetAllBaseCardData().Select(card => card.IDCard).Order(), ids.Order());
    }

    [Fact]
    public void A_battle_against_the_computer_has_its_stage_bases_and_skill_caster()
    {
        // The stage is found by its type and not by a fixed id, so the first PastimePVE row of the
        // table has to be this one.
        var stage = TableTool.GetStageData(TableTool.GetStageIdType(StageType.PastimePVE)[0])!;

        Assert.Equal(("Meadow", "Meadow_Duel"), (stage.SceneFile, stage.DataFile));
        Assert.Equal(4000, TableTool.GetNpcData(801)!.HPmax);
        Assert.Equal("SkillCaster", TableTool.GetNpcData(1)!.PrefabName);
        Assert.NotNull(TableTool.GetExpData(20));
    }

    /// <summary>
    /// The compiler fills in the path of this source file, so the folder is found from the source
    /// tree whatever the working directory is.
    /// </summary>
    private static string[] Files([CallerFilePath] string here = "") =>
        Directory.GetFiles(Path.Combine(Path.GetDirectoryName(here)!, "../../../content/exceldata"));
}
