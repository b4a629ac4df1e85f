-- Does to cards and energy what the server has decided. Each function takes the room and a message.

local Notices = include('Game.Data.Notices')

local function ofPlayer(apply)
  return function(room, message)
    local player = room:GetPlayer(message.player)
    if player then
      apply(player, message)
    end
  end
end

Add = ofPlayer(function(player, message)
  local row = TableTool.GetBaseCardData(message.row)
  if not row then
    Repo.LogWarning(string.format('Card %d is left out: no table has it any more', message.row))
    return
  end

  G.battle.next[message.player] = message.next
  local card = player:GetHandCardByCardId(message.id)
  if card then
    -- After a lost connection: it stays.
    card.IsCheck = false
    player:UnLockCard(message.id)
    return
  end

  card = RoomCard()
  card.PlayerId = message.player
  card.CardId = message.id
  card.ExcelId = message.row
  card.TableData = row
  card.TechLv = message.tech
  card.Cost = message.cost
  card.CallGroupId = message.group
  card.BindSkillId = message.skill
  player:AddHandCard(card, message.place)
  if not G.battle.isCatchingUp then
    Notices.Raise('CardAdded', player, card, message.place)
  end
end)

Remove = ofPlayer(function(player, message)
  player:RemoveHandCard(message.id)
end)

Refuse = ofPlayer(function(player, message)
  player:UnLockCard(message.id)
  Notices.Raise('CardRefused', player, message.id)
end)

SetEnergy = ofPlayer(function(player, message)
  player.EnergyIncreaseSpeed = message.perSecond
  player:SetEnergyFromServer(message.energy, message.frame)
  player:ChangeEnergy(0) -- small corrections tell nobody
end)

local function eachPlayer(room, call)
  for id = 0, room.PlayerCount - 1 do
    call(room:GetPlayer(id))
  end
end

-- After a lost connection the server sends the hands again. Cards that do not come have been played meanwhile.
function BeginRenewal(room)
  eachPlayer(room, function(player) player:SetHandCardClearFlag() end)
end

function EndRenewal(room)
  eachPlayer(room, function(player)
    player:CheckHandCardClearFlag()
    Notices.Raise('HandChanged', player)
  end)
end
