-- Runs while the lobby loads.

local Cards = include('Game.Data.Cards')
local Preload = include('Game.UI.Preload')

function StartLoad()
  Preload.Begin({
    'City/CardPanel', 'City/CardStage', 'City/GameBattlePanel', 'City/OptionsPanel', 'City/QuestionPanel',
    'City/ReplayPanel', 'PvpLoadingPanel', 'QuitGame',
  })

  for _, card in pairs(TableTool.GetAllBaseCardData()) do
    Preload.Picture(Room.CARD_IMAGE_PATH .. Cards.Get(card.IDCard).icon)
  end
end
