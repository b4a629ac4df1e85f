-- The fox is unseen until its first bite. Each kill leaves a marble.

local UNSEEN = 17      -- row of stateeffect
local MARBLE = 10001   -- row of itemdata
local MARBLE_TIME = 10 -- seconds

local BITTEN = 1       -- the timer
local SOON = 0.01      -- seconds: in the next step

-- The bite out of hiding counts more, and its damage comes after this call.
function OnHit(agent)
  if agent:IsHaveState(UNSEEN) then
    agent.TimerManager:AddTimer(BITTEN, SOON, 1)
  end
end

function OnTimer(agent)
  agent:DeleteState(UNSEEN)
end

function OnKill(_, killed)
  if RecPlay.Instance.IsPlaying then
    return
  end

  local place = killed.Position
  NewPool.SpdItem:BuildObj('Marble', function(node)
    local marble = node:Get('SpdItem')
    node.Position = place
    marble.ExcelId = MARBLE
    marble.LiftTime = MARBLE_TIME
  end, nil)
end
