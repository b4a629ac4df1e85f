-- The goose girl sets her geese on whoever she fights.

local SHARED_HATE = 5 -- less is not passed on

local function setGeeseOn(agent, other)
  if other.Camp == agent.Camp or other.IsForUseSkill then
    return
  end

  agent:ClearHate()
  agent:FirstAddHateIntoRange(other, SHARED_HATE)
  agent:SetPullHate(agent.HirelingList)
end

OnHit = setGeeseOn
OnBeHit = setGeeseOn
