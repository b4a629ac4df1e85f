-- Short ways to the parts of a panel, by their paths below it.

local Colors = include('Game.UI.Colors')
local Texts = include('Game.UI.Texts')

-- A wrong path is told with its panel, and with the line that asks for it.
local function find(panel, path)
  return panel:Find(path) or error(panel.Name .. ' has no part "' .. path .. '"', 3)
end

function Label(panel, path)
  return find(panel, path):Get('UILabel')
end

function Button(panel, path)
  return find(panel, path):Get('Button')
end

-- What a click on the button does from now on. It comes through the trigger, which keeps two quick clicks from both
-- acting and tells the tutorial.
function OnClick(node, call)
  local button = node:Get('Button')
  UIEventTrigger.Get(node).onClickOnce = function()
    if button.Usable then
      call()
    end
  end
end

function Press(panel, path, call)
  OnClick(find(panel, path), call)
end

function Tint(panel, path, color)
  find(panel, path):Get('Picture').Color = color
end

function Sound(panel, path)
  find(panel, path):Get('EventSound'):PlaySound(SoundEventType.Custom)
end

-- A routine that ends with the panel.
function Run(panel, steps)
  return panel:Get('UIScript'):Run(steps)
end

function After(panel, seconds, call)
  return Run(panel, function()
    coroutine.yield(Wait.RealSeconds(seconds))
    call()
  end)
end

function EveryFrame(panel, call)
  return Run(panel, function()
    while true do
      call()
      coroutine.yield()
    end
  end)
end

-- Gives the node so many children, all like its first one.
function Repeat(node, count)
  for _ = node.ChildCount + 1, count do
    node:Child(0):Clone(node)
  end
end

-- Of a row of "City/Choice", counted from 0, one is chosen.
function ShowChoice(row, chosen)
  for i = 0, row.ChildCount - 1 do
    row:Child(i):Find('Mark').Active = i == chosen
    Label(row:Child(i), 'Text').color = i == chosen and Colors.Cream or Colors.Ink
  end
end

-- Tells which one the player presses.
function OnChoice(row, call)
  for i = 0, row.ChildCount - 1 do
    OnClick(row:Child(i), function() call(i) end)
  end
end

-- A "City/Switch": isOn tells how it stands, turn turns it over.
function Switch(panel, path, isOn, turn)
  local mark = find(panel, path .. '/Box/On')
  mark.Active = isOn()
  Press(panel, path, function()
    turn()
    mark.Active = isOn()
  end)
end

-- The text of the id, with {0}, {1} and so on replaced.
function Format(id, ...)
  local values = { ... }
  return (string.gsub(Language.String(id), '{(%d)}', function(place) return values[place + 1] end))
end

-- As string.format, with the point or comma of the language.
function Number(form, amount)
  return (string.gsub(string.format(form, amount), '%.', Language.String(Texts.DecimalSign)))
end

-- Labels begin a new line where the width ends. Arabic letters are put in order before that, so there the breaks
-- have to be in the text.
function SetLong(panel, path, id)
  local label, text = Label(panel, path), Language.String(id)
  if not Language.IsArabic() then
    label.text = text
    return
  end

  local style, width = label.Text.Style, panel:Find(path):Get('UiRect').Area.Width
  local lines, line = {}, ''
  for word in string.gmatch(text, '%S+') do
    local longer = line == '' and word or line .. ' ' .. word
    if line ~= '' and Typography.Width(Typography.ShapeArabic(longer, false, false), style) > width then
      table.insert(lines, line)
      longer = word
    end

    line = longer
  end

  table.insert(lines, line)
  label.text = table.concat(lines, '\n')
end
