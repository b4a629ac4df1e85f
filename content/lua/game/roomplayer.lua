-- One for each player of a room: turns what happens to him into notices.

local Battle = include('Game.Data.Battle')
local Notices = include('Game.Data.Notices')

function OnCreate(player)
  player.EnergyChangeEvent = player.EnergyChangeEvent + function(points) Notices.Raise('EnergyChanged', player, points) end
  player.RemoveHandCardEvent = player.RemoveHandCardEvent + function(cardId) Notices.Raise('CardRemoved', player, cardId) end
end

-- Players end with their room, whoever ends that.
function OnDestroy(player)
  Battle.OnRoomDestroyed()
end

function OnFlagLoaded(player, agent)
  agent.Camp = player.Camp
end

function OnAgentDeath(player, agent, deathType, attackerPlayer, attackerUnit)
  if deathType == DeathType.Count then
    return -- the board is being cleared
  end

  Notices.Raise('UnitDied', player, agent, attackerPlayer, attackerUnit)
  local tellTutorial = GameGuideData.Instance.baseDeathCallBack
  if tellTutorial and GlobalFun.IsStockadeJidiType(agent.ExcelId) then
    tellTutorial()
  end
end
