-- The time that is left. Its last seconds are orange and tick.

local Battle = include('Game.Data.Battle')
local Colors = include('Game.UI.Colors')
local Parts = include('Game.UI.Parts')

local HURRY, TICKS = 30, 10 -- seconds before the end

local clock, shown

function Tick()
  local seconds = math.max(0, math.ceil(Battle.SecondsLeft()))
  if seconds == shown then
    return
  end

  shown = seconds
  Parts.Label(clock, 'Time').text = string.format('%d:%02d', math.floor(seconds / 60), seconds % 60)
  Parts.Label(clock, 'Time').color = seconds <= HURRY and Colors.Warning or Colors.Cream
  if seconds <= TICKS and Battle.IsFighting() then
    Parts.Sound(clock, '')
  end
end

function Attach(panel)
  clock, shown = panel:Find('Top/Clock'), nil
  Tick()
end
