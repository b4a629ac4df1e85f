-- A hit makes the piper flinch while he plays his tune, and so spoils it.

function OnBeHit(agent)
  agent.BlackBoard.ReactOnHit = agent.AnimManager:IsPlaying('Tune')
end
