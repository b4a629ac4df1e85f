-- A few words that fade.

local Parts = include('Game.UI.Parts')

local LINE, FADES = 2.5, 0.4 -- seconds; a line takes so long to read

local tip, fade

function Awake(panel)
  tip = panel:Find('Tip')
end

function IsShown()
  return tip.Active
end

function Hide()
  if fade then
    fade:Kill()
    tip.Active = false
  end
end

-- Takes a text or its id.
function ShowTipsOne(text)
  Hide()
  text = type(text) == 'number' and Language.String(text) or text
  Parts.Label(tip, 'Text').text = text
  tip.Active = true

  local group = tip:Get('UiGroup')
  group.Alpha = 1
  fade = Tween.Create(tip, FADES, function(part) group.Alpha = 1 - part end)
  local _, breaks = string.gsub(text, '\n', '')
  fade.Delay = LINE * (breaks + 1)
  fade.Completed = Hide
  fade:Play()
end
