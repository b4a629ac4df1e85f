-- Finds the chosen card in the collection of "CardPanel". While it is out of sight an arrow at that edge leads to it.

local Parts = include('Game.UI.Parts')

local SCROLLS = 0.25 -- seconds
local WHEEL = 80     -- units for a notch

local panel, view, face

local function heightOf(node)
  return node:Get('UiRect').Area.Height
end

-- How far the cards can move.
local function range()
  return math.max(1, heightOf(view:Find('Cards')) - heightOf(view))
end

local function showArrow(isOutside)
  local isAbove = face.Position.Y > view.Position.Y - heightOf(view) * view.WorldScale.Y / 2
  panel:Find('Above').Active = isOutside and isAbove
  panel:Find('Below').Active = isOutside and not isAbove
end

-- The cards take drags, and with them the wheel.
local function onWheel(_, pointer)
  local scroll = view:Get('ScrollView')
  scroll.Position = Vector2(0, math.max(0, math.min(1, scroll.Position.Y + pointer.Scroll.Y * WHEEL / range())))
end

-- Brings the card to the middle of the view.
function Scroll()
  local fromTop = -face.LocalPosition.Y - heightOf(view) / 2
  UIScrollControl.Get(view):ChangeScrollPosition(math.max(0, math.min(1, 1 - fromTop / range())), SCROLLS)
end

-- A card counts as in sight while its middle is.
function Watch(node)
  local control = UIScrollControl.Get(view)
  local top = view.Position.Y
  local bottom = top - heightOf(view) * view.WorldScale.Y
  face = node
  control:IncludeShowObj(face:Get('UiRect'), Vector2(top, bottom))
  control:IsShow(Vector2(0, 0))
  showArrow(face.Position.Y > top or face.Position.Y < bottom) -- the control tells only of changes
end

-- The view moves and grows with the window, and has done so on the next frame.
local function onResized()
  Parts.Run(panel, function()
    coroutine.yield()
    Watch(face)
  end)
end

function Attach(node)
  panel, view = node, node:Find('Collection')
  App.add_Resized(onResized)
  UIScrollControl.Get(view).callback = showArrow
  Parts.Press(panel, 'Above', Scroll)
  Parts.Press(panel, 'Below', Scroll)

  local faces = view:Find('Cards')
  for i = 0, faces.ChildCount - 1 do
    UIEventTriggerT.Get(faces:Child(i)).onScroll = onWheel
  end
end

function Detach()
  App.remove_Resized(onResized)
end
