-- The lance goes with the lancer, who charges as soon as it is lowered.

local CHARGE_TIME = 0.5 -- seconds

function OnInitAfter(bullet)
  local lancer, foe = bullet.Attacker, bullet.BeAttacker
  if lancer and foe then
    lancer:AddChargeData('Charge', CHARGE_TIME, AgentManager.GetTargetPos(lancer, foe))
  end
end
