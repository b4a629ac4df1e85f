-- A goose looks for no foes by itself: it walks behind its mistress and flies at those whom she names.
-- Without her it goes on alone, like any other toy.

local Battle = include('Game.Data.Battle')

local THINK = 1        -- the timer
local THINK_TIME = 0.5 -- seconds
local REACH = 7        -- metres to a foe that it still flies at
local SIGHT_ALONE = 8  -- metres
local ANY_SKILL = -1

local function goAlone(agent)
  Hireling.RestHirelingPos(agent, true)
  agent.Master = nil
  agent.TimerManager:RemoveTimer(THINK)
  agent.AttributeBasic.SearchRange = SIGHT_ALONE
  agent.BlackBoard.Destination = agent.Player.Team:GetDestination()
  agent.WorldState:SetWsProperty(PropKey.AttackTarget, true)
end

local function learnToFollow(planner)
  if not planner:GetAction(GoapActionType.Follow) then
    planner:AddGoal(GoapGoalType.Follow)
    planner:AddAction(GoapActionType.Follow)
  end
end

local function mistressOf(agent)
  local creator = Battle.Creator(agent.Player.PlayerId, agent.UnitId)
  local unit = creator and agent.Player:GetUnit(creator)
  return unit and unit.Agent
end

function OnLifeStart(agent)
  learnToFollow(agent.GoapManager)
  agent.Master = mistressOf(agent)
  Hireling.RestHirelingPos(agent, false)
  agent.BlackBoard.Destination = Vector3(0, 0, 0)
  agent.TimerManager:AddTimer(THINK, THINK_TIME)
end

function OnTimer(agent)
  if not (agent.Master and agent.Master.IsAlive) then
    goAlone(agent)
    return
  end

  local foe = agent:GetTargetFromHateListByDis(REACH * REACH)
  agent:SetAttackData(ANY_SKILL, foe)
  agent.WorldState:SetWsProperty(PropKey.AttackTarget, foe ~= nil)
  if Hireling.DealFollowType(agent) then
    agent.WorldState:SetWsProperty(PropKey.Follow, true)
  end
end
