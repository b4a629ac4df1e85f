-- Each hit makes the piper flinch, which spoils his tune.

function OnLifeStart(agent)
  agent.BlackBoard.ReactOnHit = true
end
