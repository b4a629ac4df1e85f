-- The node "Tools" of a stage, for those who have the debug console open: the other player's working map, the drop grid,
-- the registry of units, two boxes that try the overlap test, the frame rate, and F12 for a picture of the whole board.

local PICTURE_WIDTH, PICTURE_HEIGHT, DEPTH_BITS = 7000, 2000, 24
local TURN_SPEED = 35 -- degrees per second
local MAP_HEIGHT = 0.1 -- metres: above the paths and the paving

local function showMap(map)
  if not map then
    return
  end

  map:CreateDebugger('WorkingMap')
  local view = Scenes.Find('WorkingMap'):Get('RoomGridMapDebugger')
  view.Node.Position = Vector3(0, MAP_HEIGHT, 0)

  -- Where nothing weighs, the board shines through.
  view.mNeutralColor = Color(0, 0, 0, 0.4)
  view.mInvalidColor = Color(1, 1, 1, 0.4)
end

-- The target is large, so it lasts for this one frame.
local function takePicture(node)
  local camera = node:Get('Camera')
  camera.Target = RenderTarget(PICTURE_WIDTH, PICTURE_HEIGHT, DEPTH_BITS)
  node:Get('CaptureTest')._cap = true
  node.Active = true
  coroutine.yield(Wait.FrameEnd)

  node.Active = false
  camera.Target:Destroy()
  camera.Target = nil
end

local function work(tools)
  local box, above = tools:Find('Turning'), tools:Find('Above')
  while true do
    box:Turn(Vector3(0, TURN_SPEED * Clock.Delta, 0))
    if Input.Pressed(Key.F12) then
      takePicture(above)
    end

    coroutine.yield()
  end
end

function SwitchOn()
  local root = Scenes.Find('Debug')
  if not root then
    return
  end

  local tools = root:Find('Tools')
  tools.Active = true
  Repo.I:AddLogSwitch(ELogType.Temp, EOutputType.ToScreen) -- what the boxes report has no type

  local maps = tools:Get('DrawAIMapGrid')
  showMap(maps:GetWorkMap())
  maps:Run(function()
    work(tools)
  end)
end
