-- Battles to watch again: the player's own, which he can share, and the latest on the server, with a field for the code
-- of a shared one.

local Notices = include('Game.Data.Notices')
local Outcomes = include('Game.UI.Outcomes')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Replays = include('Game.Data.Replays')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')

local OWN, LATEST = 0, 1 -- tabs
local CODE_LENGTH = 8
local IN_VIEW = 5 -- lines

local panel, tab
local isBusy -- a replay is on its way to or from the server

-- Why nothing can be done with a replay.
local function reason(replay, other)
  return Replays.IsOutdated(replay) and Texts.ReplayOutdated or other
end

local function watch(replay)
  if not Replays.Play(replay) then
    TipsType.ShowTipsOne(reason(replay, Texts.ReplayUnreadable))
  end
end

local function showUsable()
  Parts.Button(panel, 'Find/Watch').Usable = not isBusy and #panel:Find('Find/Code'):Get('TextInput').Text == CODE_LENGTH
  panel:Find('List/View/Lines'):Get('UiGroup').Usable = not isBusy
end

-- One request at a time. Its answer counts only for the panel that asked.
local function ask(request, subject, failure, done)
  if isBusy then
    return
  end

  local asker = panel
  isBusy = true
  showUsable()
  request(subject, function(answer)
    if panel ~= asker then
      return
    end

    isBusy = false
    showUsable()
    if answer then
      done(answer)
    else
      TipsType.ShowTipsOne(failure)
    end
  end)
end

local function share(replay)
  panel:Find('Shared').Active = false
  ask(Replays.Share, replay, reason(replay, Texts.NotShared), function(code)
    panel:Find('Shared').Active = tab == OWN
    Parts.Label(panel, 'Shared/Code/Number').text = code
  end)
end

local function find()
  if Parts.Button(panel, 'Find/Watch').Usable then
    ask(Replays.Fetch, panel:Find('Find/Code'):Get('TextInput').Text, Texts.NoSuchCode, watch)
  end
end

local function showLine(line, replay)
  local look = Outcomes.Look(replay.outcome)
  Parts.Tint(line, 'Outcome', look.color)
  Parts.Label(line, 'Outcome/Text').TextID = look.text
  Parts.Label(line, 'Name').text = replay.name
  Parts.Label(line, 'Opponent').text = replay.opponent
  Parts.Label(line, 'Date').text = os.date('%Y-%m-%d  %H:%M', replay.time)
  line:Find('Share').Active = tab == OWN
  Parts.Press(line, 'Share', function() share(replay) end)
  Parts.Press(line, 'Watch', function()
    if not isBusy then
      watch(replay)
    end
  end)
end

local function showList()
  local lines = panel:Find('List/View/Lines')
  local replays = tab == OWN and Replays.Own() or Replays.Latest()
  Parts.Repeat(lines, #replays)
  for i = 1, lines.ChildCount do
    local line = lines:Child(i - 1)
    line.Name = 'Line' .. i
    line.Active = replays[i] ~= nil
    if replays[i] then
      showLine(line, replays[i])
    end
  end

  panel:Find('List/Empty').Active = #replays == 0
  panel:Find('List/Bar').Active = #replays > IN_VIEW
end

local function chooseTab(index)
  tab = index
  Parts.ShowChoice(panel:Find('Tabs'), tab)
  panel:Find('Shared').Active = false
  panel:Find('Find').Active = tab == LATEST
  showList()
  panel:Find('List/View'):Get('ScrollView').Position = Vector2(0, 1)
  if tab == LATEST then
    Replays.Refresh()
  end
end

function Awake(node)
  panel, isBusy = node, false
  Parts.Press(panel, 'Back', OnClickBackButton)
  Parts.Press(panel, 'Find/Watch', find)
  Parts.OnChoice(panel:Find('Tabs'), chooseTab)

  local field = panel:Find('Find/Code'):Get('TextInput')
  field.Changed:Add(showUsable)
  field.Ended:Add(function()
    if Input.Pressed(Key.Enter) or Input.Pressed(Key.KeypadEnter) then
      find()
    end
  end)

  Notices.Listen(panel, { ReplaysChanged = showList })
  showUsable()
  chooseTab(OWN)
end

function OnDestroy(node)
  Notices.Forget(node)
  panel = nil
end

function OnClickBackButton()
  Panels.Close()
end
