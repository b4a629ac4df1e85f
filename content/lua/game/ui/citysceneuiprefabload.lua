-- Runs while the lobby loads.

local Preload = include('Game.UI.Preload')

function StartLoad()
  Preload.Begin({
    'City/CardPanel', 'City/CardStage', 'City/GameBattlePanel', 'City/OptionsPanel', 'City/QuestionPanel',
    'City/ReplayPanel', 'PvpLoadingPanel', 'QuitGame',
  })
end
