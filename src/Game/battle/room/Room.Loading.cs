using System.Collections;

namespace Meridel;

// The room's steps behind the loading screen.
public sealed partial class Room
{
    public const string CARD_IMAGE_PATH = "Textures/SelectBattle/";

    /// <summary>The server has been told so.</summary>
    public bool IsLoadCompleted { get; set; }

    public void LoadScenePreObj(bool loadAsync)
    {
        foreach (var player in mPlayers)
            player.LoadScenePreObj(loadAsync);
    }

    public IEnumerator IsComplageLoadScenePre(float currentProgress, float loadStride)
    {
        var players = mPlayers.ToArray();
        if (players.Length == 0)
            Scene.Report(currentProgress + loadStride);

        var share = loadStride / players.Length;
        foreach (var player in players)
        {
            yield return player.IsComplateLoadScenePre(currentProgress, share);
            currentProgress += share;
        }
    }

    /// <summary>Starts to load the pictures of the cards of both decks.</summary>
    public void LoadSceneCardData()
    {
        foreach (var icon in CardIcons())
            LoadSingleSceneCardIcon(icon, icon + ResourceBundleManager.STR_RESOURCE_POSTNAME);
    }

    public void LoadSingleSceneCardIcon(string spritePath, string packagePath) =>
        UISprite.GetSprite(spritePath, packagePath, LoadSpriteOkCallback, type: 1);

    /// <summary>Does nothing: the wait for the pictures polls their pool.</summary>
    public void LoadSpriteOkCallback(Sprite? sprite) { }

    public IEnumerator IsSceneCardDataLoadOk(float currentProgress, float loadStride)
    {
        var cards = PreloadCards?.Count ?? 0;
        if (cards == 0)
            Scene.Report(currentProgress + loadStride);

        foreach (var icon in CardIcons())
        {
            yield return new Preload(PreloadKind.Icon, NewPool.UISprite, icon + ".png").Await();
            Scene.Report(currentProgress += loadStride / cards);
            yield return null;
        }
    }

    /// <summary>
    /// Loads all that can take the field, for both sides: nobody sees the other's hand, and a unit that has to be loaded
    /// first is born late.
    /// </summary>
    internal IEnumerator PreloadArmies(float currentProgress, float loadStride)
    {
        var armies = new PreloadPlan().HudsAndStatuses();
        foreach (var (_, (card, group)) in PreloadCards ?? [])
            armies.WholeCard(TableTool.GetBaseCardData(card), group);

        foreach (var seat in mStageConfig?.PlayerConfig ?? [])
        {
            foreach (var unit in seat.UnitConfigList)
                armies.WholeUnit(TableTool.GetNpcData(unit.ExcelId));
        }

        yield return armies.Load(currentProgress, loadStride / 2);

        // Only the templates know which effects and sounds their clips play.
        yield return armies.AnimationsOfWholeUnits().Load(currentProgress + loadStride / 2, loadStride / 2);
    }

    /// <summary>Tells the server that all is loaded, and waits until it lets the battle begin.</summary>
    public IEnumerator WaitStartCombat()
    {
        if (!Expect(RoomStatus.Loading))
            yield break;

        NetworkManager.Instance.SendMsg(MsgClientToRoom.IdLoadCompleted);
        IsLoadCompleted = true;
        var life = Life;
        while (IsLoading && Life == life)
            yield return Wait.FrameEnd;
    }

    private List<string> CardIcons()
    {
        var icons = new List<string>();
        foreach (var (_, (cardId, _)) in PreloadCards ?? [])
        {
            if (TableTool.GetBaseCardData(cardId) is { } card && IconOf(card) is { Length: > 0 } icon)
                icons.Add(CARD_IMAGE_PATH + icon);
        }

        return icons;
    }

    private static string? IconOf(SBaseCardData card) => card.CardType == CardType.Skill
        ? TableTool.GetSkillDataSub(card.SkillId)?.SkillIcon
        : TableTool.GetNpcData(card.NpcId)?.NpcIcon;
}
