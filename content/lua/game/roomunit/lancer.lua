-- Whom the lancer's charge hits is thrown back. The charge itself begins in the bullet "lance".

local LANCE = 13       -- row of stateeffect
local THROW_TIME = 0.3 -- seconds
local THROW_WAY = 2    -- metres

function OnHit(agent, other, state)
  if state.IDDamage == LANCE then
    local from = agent.Position
    other:SetKnockbackData('Injury', THROW_TIME, THROW_WAY, Vector3(from.X, other.Position.Y, from.Z))
  end
end
