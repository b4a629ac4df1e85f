/*
 * Decides what the Back key does from the current scene and the list of open panels. Update first
 * drops the list when the scene has changed, then passes a key press to KeyFunctionDispose. That
 * method closes the top panel itself on the first screens, and in the city or a battle hands the
 * decision to scripts: to the top panel's own script, or to a shared one when nothing is open.
 * Panels enter and leave the list through AddOpenPanel and DelOpenPanel. The quit panel is kept
 * apart from that list and is built on demand through a callback.
 */
namespace Meridel;

/// <summary>The Back key, here Escape: it closes the panel that was opened last.</summary>
public sealed class AndroidEvent
{
    private readonly List<Node> openPanelList = []; // the top one last
    private SceneType sceneType = SceneType.Invalid; // of the panels in the list
    private LuaScript? m_openPanel;
    private Node? quitGamePanel;
    /// <summary>
    /// Set before the panel is requested, so that further requests while it is being built do
    /// nothing.
    /// </summary>
    private bool isCreateQuitGamePanel;

    public static AndroidEvent Instance { get; } = new();

    /// <summary>Scripts hold the key back.</summary>
    public bool IsLockAndroidExit;

    /// <summary>Of the scene that is shown or on its way.</summary>
    public SceneType CurrentSceneType { get; set; } = SceneType.Invalid;

    private static bool IsTutorial => Room.Current is { IsGuideScene: true };

    public void Startup() => ClearOpenPanel();

    public void Shutdown() => ClearOpenPanel();

    /// <summary>Every frame.</summary>
    public void Update()
    {
        // The scene is compared before the key is read, so a press in the first frame of a new
        // scene cannot reach panels listed for the old one.
        if (sceneType != CurrentSceneType)
        {
            sceneType = CurrentSceneType;
            ClearOpenPanel();
        }

        if (Input.Pressed(Key.Escape))
            KeyFunctionDispose();
    }

    public void AddOpenPanel(Node panelObj) => openPanelList.Add(panelObj);

    public void DelOpenPanel(Node panelObj) => openPanelList.Remove(panelObj);

    public void ClearOpenPanel()
    {
        openPanelList.Clear();
        isCreateQuitGamePanel = false;
        quitGamePanel = null;
    }

    public void KeyFunctionDispose()
    {
        if (IsLockAndroidExit || UIEventTrigger.IsFastClick())
            return;

        // Destroyed panels must go before the counts below are read. With one dead panel left in
        // the list, the city case for an empty list would be missed and the press would go to a
        // panel that is gone.
        openPanelList.RemoveAll(static panel => !panel.Exists());
        switch (CurrentSceneType)
        {
            case SceneType.Invalid or SceneType.Update or SceneType.Login:
                CancelOpenPanel();
                break;
            case SceneType.City when openPanelList.Count == 0:
                OnCallBackLuaPanelData();
                break;
            case SceneType.Battle when openPanelList.Count == 0:
                OnCallBackBattleLuaPanelData();
                break;
            // The guarded cases above have taken the empty list, so at least one panel is open
            // here, as OnKeyClosePanel requires when it reads the last entry.
            case SceneType.City or SceneType.Battle:
                OnKeyClosePanel();
                break;
        }
    }

    public void OnCallBackLuaPanelData() => AskScript("IsOpenSpecialPanel");

    public void OnCallBackBattleLuaPanelData() => AskScript("IsOpenSpecialBattlePanel");

    public void OnQuitGame() => App.Quit();

    public void ShowQuitGamePanel()
    {
        if (quitGamePanel.Exists())
            quitGamePanel!.Active = !quitGamePanel.Active;
        else
            CreateQuitGamePanel("QuitGame");
    }

    public void CreateQuitGamePanel(string prefabName)
    {
        if (isCreateQuitGamePanel || Canvas.First is not { } canvas)
            return;

        isCreateQuitGamePanel = true;
        ObjectCreator.Create(new CreateObjectParam { PrefabName = prefabName, Callback = Show }, type: 0);

        void Show(EngineObject? built, object? param, LGObject? logic)
        {
            // The canvas is the one found at the time of the request. If it is gone by now, the
            // new object has no place to go and is destroyed below.
            quitGamePanel = canvas.Exists() ? built as Node : null; // the scene may have changed
            // A failed build clears the flag again, so a later request can try once more.
            isCreateQuitGamePanel = quitGamePanel is not null;
            if (quitGamePanel is null)
            {
                built?.Destroy();
                return;
            }

            quitGamePanel.Name = prefabName;
            // The parent comes first, since the local values set below are relative to it.
            quitGamePanel.SetParent(canvas.Node, keepWorld: false);
            quitGamePanel.LocalAngles = Vector3.Zero;
            quitGamePanel.LocalPosition = new(0, 0, -2000);
            quitGamePanel.LocalScale = Vector3.One; // as a root, its canvas has fitted itself to the screen
        }
    }

    // The first screens have no scripts: their panels are closed from here.
    private void CancelOpenPanel()
    {
        if (openPanelList.Count == 0)
        {
            ApplicationStatus.ClientState = ENUM_CLIENT_STATE.ENUM_CLIENT_STATE_IN_LOBBY;
            return;
        }

        var top = openPanelList[^1];
        openPanelList.RemoveAt(openPanelList.Count - 1);
        top.Active = false;
    }

    // The panel's script closes it, and with that the panel leaves the list.
    private void OnKeyClosePanel()
    {
        if (IsTutorial)
            return;

        var top = openPanelList[^1];
        // The script may sit on the panel, its parent or its grandparent, and the nearest one is
        // taken. If there is none, the press has no effect and the panel stays listed.
        var panel = top.Get<UIScript>() ?? top.Parent?.Get<UIScript>() ?? top.Parent?.Parent?.Get<UIScript>();
        panel?.GetScript()?.Action("OnClickBackButton");
    }

    private void AskScript(string function)
    {
        // Looks for living panels itself, because the public methods that lead here can be called
        // without the clean-up in KeyFunctionDispose.
        if (IsTutorial || openPanelList.Exists(static panel => panel.Exists()))
            return;

        // Acquired at the first need and then kept; a null result is tried again at the next call.
        m_openPanel ??= LuaScript.Acquire("Game.UI.Data.OpenPanelData");
        m_openPanel?.Action(function);
    }
}
