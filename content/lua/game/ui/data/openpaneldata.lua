-- The Back key while no panel is open.

local QuestionPanel = include('Game.UI.QuestionPanel')
local Texts = include('Game.UI.Texts')
local UIBattleScene = include('Game.UI.UIBattleScene')

-- In the lobby, and already while it loads: then there is no interface to ask on.
function IsOpenSpecialPanel()
  if not SceneManager.Instance.EnteringScene then
    QuestionPanel.Ask(Texts.AskQuit, Texts.Quit, Texts.Cancel, App.Quit)
  end
end

function IsOpenSpecialBattlePanel()
  UIBattleScene.OnBackKey()
end
