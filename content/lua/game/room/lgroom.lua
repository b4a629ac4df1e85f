-- The room's script. The room hands it a block of the replay store whenever a record is due there, live or in a replay,
-- and it reads exactly that record.

local Battle = include('Game.Data.Battle')
local Hands = include('Game.Room.Hands')
local Records = include('Game.Room.Records')
local Units = include('Game.Room.Units')

local HAND_MESSAGES = {
  [MsgRoomToClient.IdAddHandCard] = Hands.Add,
  [MsgRoomToClient.IdPlayHandCard] = Hands.Remove,
  [MsgRoomToClient.IdUpdateEnergyData] = Hands.SetEnergy,
}

-- Behind a damaged record nobody knows where the next one begins, so the block ends there.
local function itemsOf(block, layout, name)
  local start = block.Postion
  local record = layout(block)
  if not record then
    block.Postion = block.Length
    Repo.LogError(string.format('Replay damaged: its %s cannot be read from byte %d on', name, start))
  end

  return record and record[name] or {}
end

function OnCreate()
  local room = Room.Current
  room.IsNeedREC = not RecPlay.Instance.IsPlaying and not room.IsGuideScene
  Battle.OnRoomCreated()
end

function DoKeyFrameData(room, block)
  for _, event in ipairs(itemsOf(block, Records.KeyFrame, 'events')) do
    Units.Apply(room, event)
  end
end

-- Where games keep together a replay needs no correction, and would be led astray by one that is a few steps old.
function DoUpdateUnitData(room, block)
  local units = itemsOf(block, Records.UnitUpdate, 'units')
  if not room.IsLockstep then
    G.battle.lastSeen = units
    Units.CorrectAll(room, units)
  end
end

function DoOpponentData(room, block)
  for _, item in ipairs(itemsOf(block, Records.HandUpdate, 'messages')) do
    HAND_MESSAGES[item.id](room, item.message)
  end
end

-- Comes on every step. The sign of a lost connection is shown and hidden by Game.Network.Way, which knows when the
-- player has caught up.
function SetNetworkState(shown) end
