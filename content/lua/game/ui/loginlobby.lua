-- The first thing that a player sees: one button leads into the lobby.

local Login = include('Game.Network.Login')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local QuestionPanel = include('Game.UI.QuestionPanel')
local Session = include('Game.Data.Session')

local panel

-- A line above the button; none without an id.
local function say(text)
  panel:Find('Status').Active = text ~= nil
  if text then
    Parts.Label(panel, 'Status/Text').TextID = text
  end
end

local function setBusy(isBusy)
  Parts.Button(panel, 'Play').Usable = not isBusy
  say(isBusy and 20502 or nil)
end

local play

local function onAnswer(result)
  if result == Login.DONE then
    UIPrefabLoad.WaitInitClientData = true
    SceneManager.Instance:GotoScene(SceneType.City)
    return
  end

  setBusy(false)
  if result == Login.UNREACHABLE then
    say(20503)
    return
  end

  QuestionPanel.Ask(20504, 20505, 20506, function()
    Session.Forget()
    play()
  end)
end

function play()
  setBusy(true)
  Login.Begin(onAnswer)
end

function Awake(node)
  panel = node
  Panels.SetRoot(panel)
  Parts.Press(panel, 'Play', play)
  say(G.session.farewell)
  G.session.farewell = nil
end

function OnDestroy()
  panel = nil
end

-- Another way to sign in was offered and is over.
function ShowSdkLoginPanel(shown)
  panel:Find('Play').Active = shown
end
