namespace Whole.Tests;

/// <summary>A player who knows the game, at its screens. He leaves no panel open.</summary>
public abstract class ScreenTest : WholeGame
{
    protected ScreenTest() => UserPrefsData.SetBool("GuideSeen", true);

    protected static RoomPlayer Player => Room.Current!.LocalPlayer!;

    /// <summary>What the line above the hand says; null while it is hidden.</summary>
    protected static string? Hint => Text("UIBattleScene/Hint/Text");

    public override void Dispose()
    {
        Front.Input.Buttons[0] = false;
        if (HeadlessGame.IsIn(SceneType.City))
            Lua("if G.panels.open then include('Game.UI.Panels').Close() end");

        Frame();
        base.Dispose();
    }

    protected static string? Text(string path) => Shown(path)?.Get<Label>()?.Text;

    protected static Node[] HandCards(string hand = "Hand") =>
        [.. Pointer.AllShown($"{hand}/Cards/BG").Select(part => part.Parent!)];

    protected static Vector2 PlaceOf(string path) => Pointer.PlaceOf(Pointer.Reachable(path));

    /// <summary>Against the computer, up to the word "Fight!".</summary>
    protected static void BeginBattle()
    {
        Click("CityPanelBottom/Fight");
        Click("GameBattlePanel/Computer");
        Until(() => HeadlessGame.IsIn(SceneType.Battle) && !SelectCardGridItem.isLockCard, "the fight");
    }

    protected static void GiveUp()
    {
        Click("UIBattleScene/Pause");
        Click("Menu/GiveUp");
        Until(() => Shown("ResultPanel") is not null, "the result");
    }

    protected static void Leave(string button)
    {
        Click(button);
        Until(() => HeadlessGame.IsIn(SceneType.City), "the city");
    }
}
