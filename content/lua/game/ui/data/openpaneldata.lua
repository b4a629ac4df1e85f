-- The Back key while no panel is open.

local QuestionPanel = include('Game.UI.QuestionPanel')

-- In the lobby.
function IsOpenSpecialPanel()
  QuestionPanel.Ask(20517, 20003, 20506, App.Quit)
end

-- In a battle. There are none yet.
function IsOpenSpecialBattlePanel() end
