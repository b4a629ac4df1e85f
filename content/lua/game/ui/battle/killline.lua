-- Who has felled whom: the last few, each for a moment.

local Cards = include('Game.Data.Cards')
local Colors = include('Game.UI.Colors')
local Parts = include('Game.UI.Parts')

local LINES = 3

local lines

local function portray(frame, playerId, icon)
  frame:Get('Picture').Color = Colors.OfPlayer(playerId)
  frame:Find('Icon'):Get('UIImage').TextureName = icon
end

-- A spell is cast by an unseen unit that has the id of its card. The attacker may be gone by now.
local function iconOf(playerId, unitId)
  local player = Room.Current:GetPlayer(playerId)
  local unit = player and player:GetUnit(unitId)
  if not unit then
    return nil
  end

  local row = TableTool.GetNpcData(unit.ExcelId)
  if row then
    return row.NpcIcon ~= '' and row.NpcIcon or nil
  end

  return TableTool.GetBaseCardData(unit.ExcelId) and Cards.Get(unit.ExcelId).icon
end

function Attach(panel)
  lines = panel:Find('Kills')
  Parts.Repeat(lines, LINES)
end

-- A building whose time is up, or a spell that is over, was felled by nobody.
function Show(player, agent, attackerPlayerId, attackerUnitId)
  local victim = TableTool.GetNpcData(agent.ExcelId)
  if not victim or victim.IDName <= 0 or attackerPlayerId == player.PlayerId then
    return
  end

  local attacker = iconOf(attackerPlayerId, attackerUnitId)
  if not attacker then
    return
  end

  local line = lines:Child(LINES - 1) -- the oldest
  line.Active = false
  line.Index = 0
  line.Active = true
  portray(line:Find('Attacker'), attackerPlayerId, attacker)
  portray(line:Find('Victim'), player.PlayerId, victim.NpcIcon)
  Parts.Label(line, 'Name').TextID = victim.IDName
end
