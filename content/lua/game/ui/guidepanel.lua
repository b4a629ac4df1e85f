-- What the tutorial shows: the captain's words, an arrow, and a dark mask with one hole. Hole and arrow are laid over
-- their targets anew on every frame, since cards rise and the camera moves.

local Guide = include('Game.Guide')
local Parts = include('Game.UI.Parts')

local EDGE = 36    -- the arrow keeps from the sides of the screen
local MARGIN = 20  -- around a control
local BRIGHT = 0.9 -- the share of its target that the mask leaves open
local GROUND_HOLE = Vector2(130, 190)

local panel

local function onPanel(worldPoint)
  local screen = Camera.Main:ToScreen(worldPoint)
  local _, point = panel:Get('UiRect'):ToPlane(Vector2(screen.X, screen.Y), nil)
  return panel:ToLocal(point)
end

local function middleOf(control)
  return Utility.GetPostionInParent(control:Get('UiRect'), panel:Get('UiRect'))
end

local function cutHole(middle, size)
  local mask, hole = panel:Find('Mask'), panel:Find('Mask/Hole')
  mask.Active = true
  hole:Get('AnchorPresetExtend'):SetWidthHight(size, Vector2(middle.X, middle.Y))
  mask:Get('GuideHighlightMask'):SetArrow(hole)
  mask:Get('GuideHighlightMask'):DoUpdate()
end

-- How far the arrow may go from the middle.
local function reach()
  return panel:Get('UiRect').Area.Width / 2 - EDGE
end

-- The arrow stays on the screen, so that it also shows the way to what is out of sight.
local function pointAt(x, y)
  panel:Find('Arrow').Active = true
  panel:Find('Arrow'):Get('UiRect').Place = Vector2(math.max(-reach(), math.min(reach(), x)), y)
end

function Awake(node)
  panel = node
  Parts.Press(panel, 'Skip', Guide.Skip)
  UIEventTrigger.Get(panel:Find('Next')).onClickOnce = Guide.OnNext
end

function OnDestroy()
  Guide.Stop()
  panel = nil
end

-- By the id of the text; nothing without one.
function Say(text)
  panel:Find('Speech').Active = false
  if text then
    panel:Find('Speech').Active = true
    Parts.SetLong(panel, 'Speech/Text', text)
  end
end

function PointAtControl(control)
  local middle = middleOf(control)
  pointAt(middle.X, middle.Y + control:Get('UiRect').Area.Height / 2 + MARGIN / 2)
end

function PointAtGround(worldPoint)
  local point = onPanel(worldPoint)
  pointAt(point.X, point.Y)
end

function IsInSight(worldPoint)
  return math.abs(onPanel(worldPoint).X) < reach()
end

function OpenControl(control)
  local area = control:Get('UiRect').Area
  cutHole(middleOf(control), Vector2((area.Width + MARGIN) / BRIGHT, (area.Height + MARGIN) / BRIGHT))
end

function OpenGround(worldPoint)
  cutHole(onPanel(worldPoint), GROUND_HOLE)
end

-- Any click goes on.
function AskForClick()
  panel:Find('Next').Active = true
  panel:Find('Skip').Active = false
end

-- Mask and arrow go; the words stay.
function Clear()
  panel:Find('Mask').Active = false
  panel:Find('Arrow').Active = false
  panel:Find('Next').Active = false
end
