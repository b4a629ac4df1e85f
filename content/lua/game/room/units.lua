-- Does to the units what the server has decided.

local Records = include('Game.Room.Records')

local SKILL_OBJECT, MADE_BY_UNIT = 1, 2 -- as CreateType
local NOBODY = -1
local NO_PLAYER = 255
local KINDS_OF_DEATH = 4 -- DeathType.Count is for the clearing of the board

local function bear(player, birth)
  local data = UnitCreateData()
  data.PlayerId = birth.player
  data.UnitId = birth.unit
  data.ExcelId = birth.row
  data.Position = Vector3(birth.x, 0, birth.z)
  data.Rotation = SameMath.Turn(Vector3(0, birth.yaw, 0))
  data.YDir = birth.yaw
  data.BirthFrameNum = birth.frame
  data.DelayTime = birth.delay
  data.IsPrepareObj = Records.Has(birth, Records.WITH_STAGE)
  data.CreatorId = NOBODY
  if Records.Has(birth, Records.CASTS_SKILL) then
    data.CreateType = SKILL_OBJECT
  end

  if birth.life then
    data.bIsSyn = true
    data.MaxHp = birth.life.maxHp
    data.CurHp = birth.life.hp
    data.TargetPlayerId = birth.life.targetPlayer
    data.TargetUnitId = birth.life.target
  end

  if birth.creator then
    G.battle.creators[birth.player][birth.unit] = birth.creator.unit
  end

  if birth.creator and not birth.life then
    data.CreateType = MADE_BY_UNIT
    data.CreatorId = birth.creator.unit
    data.OffsetPosition = Vector3(birth.creator.x, 0, birth.creator.z)
  end

  player:CreateUnit(data)
end

local function kill(player, death)
  local data = UnitDestroyData()
  data.UnitId = death.unit
  data.yDeathType = death.deathType < KINDS_OF_DEATH and death.deathType or 0
  data.AttackerPlayerId = death.attackerPlayer ~= NO_PLAYER and death.attackerPlayer or NOBODY
  data.AttackerUnitId = death.attacker
  player:RecordDestroyUnit(data)
end

local function lowerBase(player, event)
  player:SetBaseHp(event.hp)
end

local EVENTS = { [Records.BORN] = bear, [Records.DEAD] = kill, [Records.BASE] = lowerBase }

function Apply(room, event)
  local player = room:GetPlayer(event.player)
  if player then
    EVENTS[event.kind](player, event)
  end
end

-- Hit points and place, as another game has seen them. Zeros change nothing.
function Correct(room, playerId, facts)
  local unit = room:GetUnit(playerId, facts.unit)
  if unit then
    local hasPlace = facts.x ~= 0 or facts.z ~= 0
    unit:SetCurInfoFromGS(facts.maxHp, facts.hp, Vector3(facts.x, hasPlace and unit.Position.Y or 0, facts.z), 0, 0)
  end
end

function CorrectAll(room, units)
  for _, unit in ipairs(units) do
    Correct(room, unit.player, unit.facts)
  end
end

-- A report tells only what has changed, and some have been lost: the next one tells all.
function ReportAnew(room, playerId, unitId)
  local unit = room:GetUnit(playerId, unitId)
  if unit and unit.Agent then
    unit.Agent:SyncFlag(SyncNpcInfoFlag.CurHp)
    unit.Agent:SyncFlag(SyncNpcInfoFlag.Postion)
  end
end

-- The other player's game has chosen a target for one of his units, which may not be here yet.
function Aim(room, aim)
  local unit, player = room:GetUnit(aim.player, aim.unit), room:GetPlayer(aim.player)
  if unit and unit.Agent then
    unit:SetTarget(aim.targetPlayer, aim.target)
  elseif player then
    player:SetCacherServerTarget(aim.unit, aim.targetPlayer, aim.target)
  end
end

function AddStatuses(room, statuses)
  for _, status in ipairs(statuses) do
    local data = UBuffStatusSyncData()
    for name, value in pairs(status) do
      data[name] = value
    end

    room:AddBuffStatusFromServer(data)
  end
end
