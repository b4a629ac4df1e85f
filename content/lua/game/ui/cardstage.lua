-- The toy of a card on a turning table. It stands far below the town, and has a camera of its own for the picture
-- in the panel.

local WIDTH, HEIGHT = 592, 400 -- pixels, twice as fine as they are shown
local TURN = 16                -- seconds

local stage, shown

local function setShown(isShown)
  local toy = stage and shown and stage:Find('Table/' .. shown)
  if toy then
    toy.Active = isShown
  end
end

local function begin(node, picture)
  local target = RenderTarget.Borrow(WIDTH, HEIGHT, 24)
  node:Find('Camera'):Get('Camera').Target = target
  picture.Sprite = Sprite(target, Rect(0, 0, WIDTH, HEIGHT), Vector2(0.5, 0.5))

  local toys = node:Find('Table')
  local turn = Tween.Create(toys, TURN, function(part) toys.LocalAngles = Vector3(0, 150 + 360 * part, 0) end)
  turn.Loops = -1
  turn:Play()
end

-- The picture shows the stage from now on.
function Open(picture)
  NewPool.UI:BuildObj('City/CardStage', function(node)
    stage = node
    begin(node, picture)
    setShown(true)
  end, nil)
end

function Close()
  stage:Find('Camera'):Get('Camera').Target:GiveBack()
  NewPool.UI:Release(stage)
  stage, shown = nil, nil
end

-- Spells have no toy: the table is empty.
function Show(toy)
  setShown(false)
  shown = toy
  setShown(true)
end
