-- The lower bar of the lobby: where one can go.

local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local TipsType = include('Game.UI.TipsType')

function Awake(panel)
  Parts.Press(panel, 'Cards', function() Panels.Open('CardPanel') end)
  Parts.Press(panel, 'Fight', function() TipsType.ShowTipsOne(20514) end)
end
