/*
 * Drives data tables, sprite loading, bound nodes and spawn pools from Lua and checks the outcome
 * in C#. Asserts inside a script stop the test at the first wrong step, and values come back
 * either as the script's result or through the shared table G. G serves where the value arrives
 * later or where C# needs the object itself.
 */
namespace Whole.Tests;

/// <summary>Members that no compiled code needs.</summary>
public sealed class ScriptReachTests : WholeGame
{
    [Fact]
    public void A_script_builds_a_table_of_its_own()
    {
        // Three empty lines come before the rows, and tabs part the columns. The second Load
        // replaces the rows of the first, which is why row 1 is nil. GetColData counts from 0, so
        // column 1 is the name.
        var answer = Lua("""
            local define = DataTableDefine('own', 'own.txt', 0, 1)
            assert(define:AddColumn('Id', 'int') and define:AddColumn('Name', 'string'))
            local rows = DataTable(define)
            rows:Load({ '', '', '', '1\told' })
            rows:Load({ '', '', '', '2\ttwo', '3\tthree' })

            local row, plain = CTableDataMng.BuildRow('own'), CTableDataMng.BuildRow('own')
            assert(row:ParseString('4\tfour', define) and plain:ParseStringPlainData('5\tfive', define))
            assert(not plain:ParseStringStructData('6\tsix', define) and rows:GetRow(1) == nil)
            return table.concat({ rows:GetDataString('3', 'Name'), row:GetColData(1), plain.Index }, ' ')
            """);

        Assert.Equal("three four 5", answer.Read<string>());
    }

    [Fact]
    public void A_script_names_the_class_that_a_generic_method_is_for()
    {
        Assert.Equal(7, Lua("""
            NewPool.UISprite:LoadObject(Texture, 'textures/selectbattle/archer.png', function(asset, note)
              G.loaded = asset.Width .. note
            end, nil, ' wide')
            local node = Node('Bound')
            node:Add('LuaParamsBind').ScriptEnv.answer = 7
            local answer = LuaParamsBind.GetTableEnv(LuaParamsBind, node, '').answer
            node:DestroyNow()
            return answer
            """).Read<double>());

        // The callback may come after the script has returned, so its text is waited for: the
        // width 192 plus the note " wide" that was passed along.
        Until(() => Lua("return G.loaded").ToString() == "192 wide", "the picture", 5);
    }

    [Fact]
    public void The_holder_of_a_pool_survives_a_change_of_scene()
    {
        Lua("""
            local pool = NewSpawnPool('Own')
            pool.group = Node('PoolHolder')
            pool.keepOnLoad = false
            G.holder = pool.group

            NewSpawnPool._persistentAssetObjects:Add('bell')
            assert(pool:IsPersistentAssetObjectName('bell') and not pool:IsPersistentAssetObject(pool.group))
            NewSpawnPool._persistentAssetObjects:Clear()
            """);
        // Fetched before the scene changes, so the check afterwards concerns this very node.
        var holder = (Node)ScriptObject.TargetOf(LuaManager.SharedEnv["holder"])!;

        Lua("include('Game.Data.Session').Close()");
        Until(() => HeadlessGame.IsIn(SceneType.Login), "the login screen");

        Assert.True(holder.Exists());
        // The holder outlives its scene, so the test has to remove it itself.
        holder.Destroy();
    }
}
