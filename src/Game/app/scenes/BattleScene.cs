using System.Collections;

namespace Meridel;

/// <summary>A battle's stage.</summary>
public sealed partial class BattleScene : Scene
{
    /// <summary>The root of the battle's panels; none while it is not shown.</summary>
    public Node? UIBattleScene;

    /// <summary>There is no battle yet that could be loaded.</summary>
    public override IEnumerator Load()
    {
        yield return ShowLoadingScreen();
        OnLoadStart();
        throw new InvalidOperationException("Cant Create Room while Loading");
    }

    public override void UnLoad()
    {
        UIBattleScene = null;
        base.UnLoad();
    }
}
