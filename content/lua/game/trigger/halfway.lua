-- A band across the meadow. A second after the player's first unit has entered it, the tutorial hears of that.

local Guide = include('Game.Guide')

local TIMER, DELAY = 1, 1 -- its id, and seconds

local isReached

function OnTriggerEnter(trigger, volume)
  local agent = volume.Node:Get('Agent')
  if isReached or not agent or agent.Player ~= Room.Current.LocalPlayer then
    return
  end

  isReached = true
  trigger.TimerManager:AddTimer(TIMER, DELAY, 1)
end

function OnTimer()
  Guide.OnHalfway()
end
