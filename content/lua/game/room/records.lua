-- The layouts of a battle's messages. A replay is made of the same ones.

local L = include('Game.Network.Layout')

BORN, DEAD, BASE = 1, 2, 3                                 -- kinds of event
CASTS_SKILL, WITH_STAGE, LIVES_ALREADY, MADE = 1, 2, 4, 8 -- flags of a birth

local MOST_HP = 32767 -- that a unit can be told
local MOST_POINTS = 100 -- of energy
local FARTHEST = 1000 -- metres

local HP = L.Such(L.U16, function(hp) return hp <= MOST_HP end)
local METRES = L.Such(L.F32, function(metres) return math.abs(metres) <= FARTHEST end)
local POINTS = L.Such(L.F32, function(points) return points >= 0 and points <= MOST_POINTS end)
local UNIT = L.Such(L.I16, function(unit) return unit > 0 end)

function Has(birth, flag)
  return bit32.btest(birth.flags, flag)
end

local function with(flag, fields)
  return L.If(function(birth) return Has(birth, flag) end, L.Record(fields))
end

local EVENTS = {
  [BORN] = L.Record {
    'player', L.U8, 'unit', UNIT, 'row', L.I32, 'flags', L.U8, 'x', METRES, 'z', METRES, 'yaw', L.I16,
    'frame', L.U16, 'delay', L.U16,
    'life', with(LIVES_ALREADY, { 'maxHp', HP, 'hp', HP, 'targetPlayer', L.U8, 'target', L.I16 }),
    'creator', with(MADE, { 'unit', L.I16, 'x', METRES, 'z', METRES }),
  },
  [DEAD] = L.Record { 'player', L.U8, 'unit', UNIT, 'deathType', L.U8, 'attackerPlayer', L.U8, 'attacker', L.I16 },
  [BASE] = L.Record { 'player', L.U8, 'hp', HP },
}

-- Every birth and death is an event, so their tables are filled again and again.
local events, eventCount = {}, 0

local function Event(body)
  local kind = L.U8(body)
  if not kind or not EVENTS[kind] then
    return nil
  end

  eventCount = eventCount + 1
  local event = events[eventCount] or {}
  events[eventCount] = event
  event.kind = kind
  return EVENTS[kind](body, nil, event)
end

local EventsOfKeyFrame = L.List(L.U8, Event)

-- Its events hold until the next key frame is read.
KeyFrame = L.Record {
  'number', L.U16,
  'events', function(body)
    eventCount = 0
    return EventsOfKeyFrame(body)
  end,
}

local Player = L.Record {
  'id', L.U8, 'team', L.U8, 'camp', L.U8, 'account', L.I32, 'name', L.TEXT, 'deckCards', L.I32, 'country', L.TEXT,
  'skins', L.List(L.U8, L.I32),
}

-- Two who face each other, on a stage that this game has.
local function isPlayable(room)
  local first, second = room.players[1], room.players[2]
  return #room.players == 2 and first.id == 0 and second.id == 1 and first.team + second.team == 1 and room.own <= 1
    and TableTool.GetStageData(room.stage) ~= nil
end

CreateRoom = L.Such(L.Record {
  'id', L.I64, 'stage', L.I32, 'own', L.U8, 'seconds', L.U16, 'players', L.List(L.U8, Player),
  'cards', L.List(L.U8, L.Record { 'row', L.I32, 'group', L.I32 }),
  'turn', L.Late(L.U8, 0),
}, isPlayable)

EndCombat = L.Record { 'own', L.I16, 'opponent', L.I16 }

HandCard = L.Record {
  'player', L.U8, 'id', L.I32, 'row', L.I32, 'tech', L.U8, 'cost', L.I32, 'group', L.I32, 'skill', L.I32, 'place', L.I16,
  'next', L.Late(L.I32, 0),
}
CardAnswer = L.Record { 'player', L.U8, 'id', L.I32 }
Energy = L.Record { 'player', L.U8, 'energy', POINTS, 'frame', L.U16, 'perSecond', POINTS }

Target = L.Record { 'player', L.U8, 'unit', L.I32, 'targetPlayer', L.U8, 'target', L.I32 }

-- The names are those of UBuffStatusSyncData.
Statuses = L.List(L.I16, L.Record {
  'm_uAttackPlayerId', L.U8, 'm_attackUnitid', L.I16, 'm_BeAttackPlayerId', L.U8, 'm_BeAttackUnitid', L.I16,
  'm_BuffId', L.I32, 'm_StatusType', L.U8, 'm_StatusTime', L.F32, 'm_StatusValue', L.F32, 'm_EffectType', L.I16,
})

local Facts = L.Record { 'unit', UNIT, 'maxHp', HP, 'hp', HP, 'x', METRES, 'z', METRES }

State = L.Record {
  'status', L.U8, 'frame', L.I32, 'seconds', L.U16,
  'armies', L.List(L.U8, L.Record { 'player', L.U8, 'units', L.List(L.U8, Facts) }),
}

-- Records that only a replay has.

UnitUpdate = L.Record { 'frame', L.U16, 'units', L.List(L.U8, L.Record { 'player', L.U8, 'facts', Facts }) }

local HAND_MESSAGES = {
  [MsgRoomToClient.IdAddHandCard] = HandCard,
  [MsgRoomToClient.IdPlayHandCard] = CardAnswer,
  [MsgRoomToClient.IdUpdateEnergyData] = Energy,
}

-- It ends where its item says, as if it had come alone.
local function HandMessage(body, item)
  local layout, own = HAND_MESSAGES[item.id], ByteBuffer.CreateSmallByteBuffer()
  body:ReadBuffer(own, item.length)
  local message = layout and layout(own)
  local isWhole = not own.IsHaveData
  ByteBuffer.DeleteByteBuffer(own)
  return isWhole and message or nil
end

HandUpdate = L.Record {
  'frame', L.U16, 'messages', L.List(L.U8, L.Record { 'id', L.U16, 'length', L.U8, 'message', HandMessage }),
}

local LAST_TIME = 2 ^ 35 -- seconds; a date can be made of any time before

ReplayHeader = L.Record {
  'mark', L.I64, 'time', L.Such(L.I64, function(time) return time >= 0 and time < LAST_TIME end),
  'stage', L.I32, 'outcome', L.U8, 'names', L.List(L.U8, L.TEXT), 'version', L.Late(L.U16, 1),
}
