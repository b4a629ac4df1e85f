-- Packed into the game that the tests play, as a hot fix. It answers their questions and touches nothing: a question is
-- a file with a Lua expression, the answer a line of the game's output.

-- A number stands for the place among its siblings.
local function isCalled(node, name)
  return tonumber(name) == node.Index or string.lower((string.gsub(node.Name, '%(Clone%)', ''))) == string.lower(name)
end

local function below(node, names, index)
  if not node.Active then
    return nil
  end

  if isCalled(node, names[index]) then
    if index == #names then
      return node
    end

    index = index + 1
  end

  for i = 0, node.ChildCount - 1 do
    local found = below(node:Child(i), names, index)
    if found then
      return found
    end
  end
end

-- The shown node of a path, which may leave names out: "CardPanel/Use".
function shown(path)
  local names = {}
  for name in string.gmatch(path, '[^/]+') do
    table.insert(names, name)
  end

  local top = Scenes.Find(names[1]) or Scenes.Find(names[1] .. '(Clone)')
  return top and below(top, names, 1)
end

-- In pixels from the window's upper left corner.
local function pixels(screen)
  return math.floor(screen.X) .. ' ' .. math.floor(App.ScreenSize.Y - screen.Y)
end

local function onScreen(node)
  local area, camera = node:Get('UiRect').Area, node:GetAbove('Canvas').Root.Camera
  local middle = node:ToWorld(Vector3(area.X + area.Width / 2, area.Y + area.Height / 2, 0))
  return camera and camera:ToScreen(middle) or middle
end

-- The middle of a control, unless something lies over it.
function placeOf(path)
  local node = shown(path)
  if not node or not PointerRouter.Current then
    return nil
  end

  local screen, hits = onScreen(node), {}
  PointerRouter.Current:HitAll(Vector2(screen.X, screen.Y), hits)
  local hit = hits[1]
  while hit and hit ~= node do
    hit = hit.Parent
  end

  return hit and pixels(screen)
end

function groundAt(x, z)
  return pixels(Camera.Main:ToScreen(Vector3(x, 0, z)))
end

-- The middle of a control, whatever lies over it.
function middleOf(path)
  return pixels(onScreen(shown(path)))
end

function deck()
  local ids = {}
  for _, item in pairs(Client.Instance.CardData.CardGroupList[0].GroupItemList) do
    table.insert(ids, item.BaseCardId)
  end

  table.sort(ids)
  return table.concat(ids, ' ')
end

-- The table id of a unit card that the player can pay for.
function playableCard()
  local player = Room.Current.LocalPlayer
  for i = 0, player:GetHandCardCount() - 1 do
    local card = player:GetHandCardByIndex(i)
    if card.TableData.CardType < 3 and card.Cost <= player:GetEnergy() and not card.IsUsingHandCard then
      return card.ExcelId
    end
  end
end

-- Every unit that this game has seen born in its battle, as "player.unit=row@frame".
function births()
  table.sort(G.births)
  return table.concat(G.births, ' ')
end

function birthsOf(playerId)
  return select(2, string.gsub(' ' .. births(), ' ' .. playerId .. '%.', ''))
end

local function noteRoom(record)
  G.births = {}
  ScriptOverrides.Original('Room.Create', record)
end

local function noteBirth(player, record)
  table.insert(G.births, string.format('%d.%d=%d@%d', player.PlayerId, record.UnitId, record.ExcelId, record.BirthFrameNum))
  ScriptOverrides.Original('RoomPlayer.CreateUnit', player, record)
end

local function answer()
  local file = App.LiveFolder .. '/question'
  if FileUtility.FileExist(file) then
    local question = FileUtility.LoadJsonFile(file)
    FileUtility.DeleteFileIfExist(file)
    local number, expression = string.match(question, '(%d+) (.*)')
    local isAnswered, value = pcall(load('return ' .. expression, 'question', 't', _ENV))
    EngineLog.Write(LogKind.Info, 'answer ' .. number .. ' ' .. (isAnswered and '' or 'not yet: ') .. tostring(value))
  end

  return true
end

-- The module runs twice while the game starts.
G.births = {}
ScriptOverrides.Set('Room.Create', noteRoom)
ScriptOverrides.Set('RoomPlayer.CreateUnit', noteBirth)
LuaTimer.Delete(G.watcher or 0)
G.watcher = LuaTimer.Add(0, 1, answer)
EngineLog.Write(LogKind.Info, 'watching')
