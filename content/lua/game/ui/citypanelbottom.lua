-- The lower bar of the lobby: where one can go.

local Guide = include('Game.Guide')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Session = include('Game.Data.Session')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')

-- A player's first battle is the tutorial.
local function fight()
  if Guide.IsSeen() then
    Panels.Open('GameBattlePanel')
  else
    Guide.Ask()
  end
end

-- Without the player's cards and decks there is nowhere to go.
local function press(panel, path, go)
  Parts.Press(panel, path, function()
    if Session.HasData() then
      go()
    else
      TipsType.ShowTipsOne(Texts.Connecting)
    end
  end)
end

function Awake(panel)
  press(panel, 'Cards', function() Panels.Open('CardPanel') end)
  press(panel, 'Fight', fight)
  press(panel, 'Replays', function() Panels.Open('ReplayPanel') end)
end
