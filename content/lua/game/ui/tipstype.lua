-- One line that fades.

local Parts = include('Game.UI.Parts')

local SHOWN, FADES = 2.5, 0.4 -- seconds

local tip, fade

function Awake(panel)
  tip = panel:Find('Tip')
end

local function fadeOut()
  local group = tip:Get('UiGroup')
  fade = Tween.Create(tip, FADES, function(part) group.Alpha = 1 - part end)
  fade.Delay = SHOWN
  fade.Completed = function() tip.Active = false end
  fade:Play()
end

-- Takes a text or its id.
function ShowTipsOne(text)
  if fade then
    fade:Kill()
  end

  Parts.Label(tip, 'Text'):SetText(type(text) == 'number' and Language.String(text) or text)
  tip:Get('UiGroup').Alpha = 1
  tip.Active = true
  fadeOut()
end
