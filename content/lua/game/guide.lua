-- The tutorial. Each row of the table "guiddata" is a step, and each kind of step is a function below that shows it and
-- waits for the player's deed. They run one after another in a routine of the panel. The game's hooks only note what
-- has happened during the present step; the fall of the fort alone cuts in, and leads to the last step.

local Battle = include('Game.Data.Battle')
local Decks = include('Game.UI.Decks')
local GuidePanel = include('Game.UI.GuidePanel')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Skins = include('Game.UI.Skins')

local SEEN = 'GuideSeen'  -- among the player's preferences
local FIRST_STEP = 1
local CAMERA_SPEED = 0.3  -- metres a step
local LOOKS_AROUND = 1.5  -- seconds after the first drag
local LONGEST_MARCH = 12  -- seconds to the middle of the meadow; then the next step begins all the same
local LONGEST_SIEGE = 40  -- seconds to the first cracks in the fort; then the step before comes again
local HOOKS = { 'click3d', 'dragScreen', 'moveCamera', 'baseBuildHalfHp' }

local battlePanel, panel
local steps, running
local current          -- the step that is shown
local heard = {}       -- what has happened during it
local isHalfway, isSkipped
local home             -- of the camera
local afterwards       -- shows the result

local function hooks()
  return GameGuideData.Instance
end

local function showRing(distance)
  local ring = hooks():GetDisplayGuidePosition(distance or 0)
  if ring then
    ring.Active = distance ~= nil
  end

  return ring
end

-- Waits until the condition holds, or for so many seconds. Meanwhile 'show' runs on every frame.
local function await(isDone, seconds, show)
  local deadline = Clock.Now + (seconds or math.huge)
  while not (isDone and isDone()) and Clock.Now < deadline do
    if show then
      show()
    end

    repeat
      coroutine.yield()
    until Room.Current -- the room goes a few frames before the panel
  end
end

local function hears(hook)
  return function() return heard[hook] end
end

-- The camera stops a metre before its target, so that lies as much farther.
local function moveCamera(target)
  local way = target - ZoomCam.Instance.Node.Position
  heard.moveCamera = false
  hooks():LockCamera(true)
  hooks():MoveCamera(target + way * (1 / math.max(1, way:Length())), CAMERA_SPEED)
end

local function hasTroops()
  for _, entry in pairs(Room.Current.LocalPlayer.Units) do
    if not entry.Unit:IsStockadeType() then
      return true
    end
  end

  return false
end

local function pointAtFort(height)
  local fort = Room.Current:GetPlayer(1):GetBase()
  if fort and fort.Agent then
    GuidePanel.PointAtGround(fort.Agent.Node.Position + Vector3(0, height, 0))
  end
end

local function fillTarget(step, row)
  step.is2D = row.Control ~= ''
  step.target = row.Control
  step.distance = row.Parameter0
end

-- The kinds of steps. Each makes its record of a row, and runs with it; 'run' answers true to go a step back.
local KINDS = {}

KINDS[GUIDE_TYPE.MOVE_CAMERA] = {
  record = MoveCameraData,
  fill = function(step, row)
    step.targetPos = Vector3(home.X, home.Y, row.Parameter0)
    step.guidePosOffset = Vector3(0, row.Parameter2, 0)
  end,
  run = function(step)
    local function show() pointAtFort(step.guidePosOffset.Y) end
    moveCamera(step.targetPos)
    await(nil, step.showTime, show)
    await(hears('moveCamera'), nil, show)
  end,
}

KINDS[GUIDE_TYPE.DRAG_SCREEN] = {
  record = DragData,
  run = function(step)
    hooks():LockCamera(false)
    await(hears('dragScreen'), step.showTime)
    await(nil, heard.dragScreen and LOOKS_AROUND or 0)
    moveCamera(home)
    await(hears('moveCamera'))
  end,
}

KINDS[GUIDE_TYPE.CLICK_UI] = {
  record = ClickData,
  fill = fillTarget,
  run = function(step)
    local function card() return battlePanel:Find(step.target) end -- another one after a lost connection
    SelectCardGridItem.SetLockCard(false)
    await(function() return not card() or heard.clickUI == card() and hooks().IsSelectCard end, nil, function()
      GuidePanel.OpenControl(card())
      GuidePanel.PointAtControl(card())
    end)
  end,
}

KINDS[GUIDE_TYPE.CLICK_3D] = {
  record = ClickData,
  fill = fillTarget,
  run = function(step)
    local chosen = NpcCardManager.GetSelectedRoomCard()
    local place = showRing(step.distance).Position
    await(function() return not hooks().IsSelectCard end, nil, function()
      if not GuidePanel.IsInSight(place) then
        moveCamera(Vector3(home.X, home.Y, place.Z)) -- the player has come close, or moved it by the arrow keys
      end

      GuidePanel.OpenGround(place)
      GuidePanel.PointAtGround(place)
    end)

    -- It was let go. If that has played it, its units are on their way.
    local function isBack()
      return chosen and not chosen.IsUsingHandCard and Room.Current.LocalPlayer:IsCardExistByCardId(chosen.CardId)
    end

    GuidePanel.Clear()
    showRing(nil)
    SelectCardGridItem.SetLockCard(true)
    await(function() return not chosen or heard.click3d or isBack() end)
    return isBack()
  end,
}

KINDS[GUIDE_TYPE.TIPS] = {
  record = TipsData,
  fill = fillTarget,
  run = function(step)
    await(nil, step.showTime, function() GuidePanel.OpenControl(battlePanel:Find(step.target)) end)
    GuidePanel.Clear()
    hooks():LockCamera(false)
    await(function() return isHalfway end, LONGEST_MARCH)
  end,
}

KINDS[GUIDE_TYPE.DRAG_UI] = {
  record = DragData,
  fill = fillTarget,
  run = function(step)
    SelectCardGridItem.SetLockCard(false)
    await(hears('click3d'), nil, function()
      local ring, item = showRing(step.distance), battlePanel:Find(step.target)
      local isRefused = battlePanel:Find('Hint').Active -- the arrow over the card would hide why
      if item and not hooks().IsSelectCard and not isRefused then
        GuidePanel.PointAtControl(item)
      else
        GuidePanel.PointAtGround(ring.Position)
      end
    end)
  end,
}

KINDS[GUIDE_TYPE.TIPS_BASE] = {
  record = TipsBaseData,
  fill = function(step, row) step.heitht = row.Parameter2 end,
  speaksLater = true,
  run = function(step)
    await(function() return heard.baseBuildHalfHp or not hasTroops() end, LONGEST_SIEGE)
    if not heard.baseBuildHalfHp then
      return true -- his troops have fallen on the way, or are held up
    end

    GuidePanel.Say(current.text)
    await(nil, nil, function() pointAtFort(step.heitht) end)
  end,
}

KINDS[GUIDE_TYPE.DIALOG] = {
  record = DialogData,
  run = function(step)
    await(nil, step.showTime) -- a click that was meant for a card must not take the words away
    GuidePanel.AskForClick()
    await(hears('next'))
  end,
}

local function stepOf(row)
  local kind = KINDS[row.GuideType]
  local record = kind.record()
  record._GUIDE_TYPE = row.GuideType
  record.showTime = row.Parameter1
  if kind.fill then
    kind.fill(record, row)
  end

  return { kind = kind, record = record, text = row.IDtext }
end

local function readSteps()
  local list, row = {}, DataTableManager.Instance:GetRowData('guiddata', FIRST_STEP)
  while row do
    table.insert(list, stepOf(row))
    row = row.NextGuideID > 0 and DataTableManager.Instance:GetRowData('guiddata', row.NextGuideID)
  end

  return list
end

local function finish()
  await(function() return afterwards end) -- the server's word on the end
  local showResult = afterwards
  NewPool.UI:Release(panel)
  showResult()
end

local function runFrom(index)
  if running then
    running:Stop()
  end

  running = Parts.Run(panel, function()
    while steps[index] do
      current, heard = steps[index], {}
      GuidePanel.Clear()
      showRing(nil)
      if current.kind.speaksLater then
        GuidePanel.Say(nil)
      else
        GuidePanel.Say(current.text)
      end

      index = index + (current.kind.run(current.record) and -1 or 1)
    end

    finish()
  end)
end

local function isAtLastStep()
  return steps ~= nil and current == steps[#steps]
end

local function setHooks()
  for _, hook in ipairs(HOOKS) do
    hooks()[hook .. 'CallBack'] = function() heard[hook] = true end
  end

  hooks().clickUICallBack = function(node) heard.clickUI = node end
  hooks().baseDeathCallBack = function()
    if not isSkipped and not isAtLastStep() then
      runFrom(#steps)
    end
  end
end

local function switchTrigger(isOn)
  local holder = Scenes.Find('Guide')
  if holder then
    holder:Find('Halfway').Active = isOn
  end
end

function IsSeen()
  return UserPrefsData.GetBool(SEEN)
end

-- Asks the server for the tutorial's battle.
function Ask()
  Battle.Learn(Decks.Chosen().CardGroupName, Skins.Chosen())
end

-- The tutorial's stage has loaded. From now on it can be skipped.
function Prepare(root)
  battlePanel, isHalfway, isSkipped, afterwards = root, false, false, nil
  Panels.Build('Battle/GuidePanel', function(node) panel = node end)
end

-- The fight begins. Nothing happens on other stages, nor a second time.
function Begin()
  if not panel or steps or isSkipped then
    return
  end

  CrashReporterInitialize.LogEventForTutorialBegin()
  home = ZoomCam.Instance.leftPosition -- the player may have dragged it away during the countdown
  steps = readSteps()
  SelectCardGridItem.SetLockCard(true)
  setHooks()
  switchTrigger(true)
  runFrom(1)
end

-- Takes all hooks and locks away. Every way out of the tutorial comes here.
function Stop()
  if running then
    running:Stop()
  end

  for _, hook in ipairs(HOOKS) do
    hooks()[hook .. 'CallBack'] = nil
  end

  hooks().clickUICallBack, hooks().baseDeathCallBack = nil, nil
  hooks():LockCamera(false)
  showRing(nil)
  switchTrigger(false)
  panel, steps, running, current = nil, nil, nil, nil
end

function Skip()
  isSkipped = true
  if Battle.Result() then
    Battle.Leave()
  else
    Battle.GiveUp()
  end
end

-- The battle has ended. True when the tutorial says what follows: the way to the town, or its last words and
-- then the result.
function TakesTheEnd(showResult)
  if not panel then
    return false
  end

  UserPrefsData.SetBool(SEEN, true) -- who has closed the window before is taught again
  if isSkipped then
    Battle.Leave()
    return true
  elseif isAtLastStep() and Battle.Result().outcome == Battle.WON then
    CrashReporterInitialize.LogEventForTutorialComplete()
    afterwards = showResult
    return true
  end

  NewPool.UI:Release(panel)
  return false
end

function OnHalfway()
  isHalfway = true
end

function OnNext()
  heard.next = true
end
