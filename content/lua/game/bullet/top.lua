-- The spinning top runs straight on to the end of the meadow, and drags along the foes that it touches.

local SPEED = 2       -- metres a second
local END = 23.5      -- metres from the middle of the meadow: beyond there is no ground to topple on
local PULL_TIME = 0.3 -- seconds
local PULL_WAY = 2.5  -- metres
local PULL_LEAD = 1.6 -- metres ahead of the top: pulled to its middle, a foe would be left behind
local PULL_PAUSE = 0.5 -- seconds until it pulls the same foe again; with more, hounds and foxes run out of it

local age = 0
local nextPull = {} -- by the id of a foe's node

function Update(bullet)
  local step = TsTime.deltaTime
  age = age + step
  local place = bullet:GetPos() + bullet:GetDir() * (SPEED * step)
  if math.abs(place.Z) < END then
    bullet:SetPos(place)
  end
end

-- Comes in every step, and for friends too.
function OnTriggerEnter(bullet, volume)
  local node = volume.Node
  if age < (nextPull[node.Id] or 0) then
    return
  end

  nextPull[node.Id] = age + PULL_PAUSE
  local other = node:Get('Agent')
  if other.Camp ~= bullet.Attacker.Camp then
    local ahead = bullet:GetPos() + bullet:GetDir() * PULL_LEAD
    other:SetPullData('Injury', PULL_TIME, PULL_WAY, Vector3(ahead.X, other.Position.Y, ahead.Z))
  end
end
