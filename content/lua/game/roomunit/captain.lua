-- The captain cheers after a kill.

function OnKill(agent)
  agent:PlayAnim('Cheer')
end
