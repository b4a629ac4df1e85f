-- While he plays his tune, each hit makes the piper flinch, which spoils it.
local TUNE = 1104 -- in "subskill"

function OnSkillStart(agent, _, skill)
  agent.BlackBoard.ReactOnHit = skill.IDSkillSub == TUNE
end
