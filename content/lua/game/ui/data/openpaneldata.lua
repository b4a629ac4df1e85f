-- The Back key while no panel is open.

local QuestionPanel = include('Game.UI.QuestionPanel')
local Texts = include('Game.UI.Texts')
local UIBattleScene = include('Game.UI.UIBattleScene')

-- In the lobby.
function IsOpenSpecialPanel()
  QuestionPanel.Ask(Texts.AskQuit, Texts.Quit, Texts.Cancel, App.Quit)
end

function IsOpenSpecialBattlePanel()
  UIBattleScene.OnBackKey()
end
