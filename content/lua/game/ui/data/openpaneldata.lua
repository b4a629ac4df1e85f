-- The Back key while no panel is open.

local UIBattleScene = include('Game.UI.UIBattleScene')

-- In the lobby, and already while it loads: then there is no interface to ask on.
function IsOpenSpecialPanel()
  if not SceneManager.Instance.EnteringScene then
    AndroidEvent.Instance:ShowQuitGamePanel()
  end
end

function IsOpenSpecialBattlePanel()
  UIBattleScene.OnBackKey()
end
