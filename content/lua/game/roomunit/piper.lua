-- Each hit makes the piper flinch, which spoils his tune.

-- Only a new toy starts. One from the pool is there already when its script is made.
function Start(agent)
  agent.BlackBoard.ReactOnHit = true
end

function OnCreate(unit)
  if unit.Agent then
    Start(unit.Agent)
  end
end
