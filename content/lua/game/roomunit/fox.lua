-- The fox is unseen until its first bite. Each kill leaves a marble.

local UNSEEN = 17      -- row of stateeffect
local MARBLE = 10001   -- row of itemdata
local MARBLE_TIME = 10 -- seconds

local hasBitten = false

function OnHit()
  hasBitten = true
end

-- Not at the hit itself: the bite out of hiding must still count more.
function OnSkillFinish(agent)
  if hasBitten then
    agent:DeleteState(UNSEEN)
  end
end

OnSkillStart = OnSkillFinish -- the first bite may have been interrupted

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
