-- The first thing that a player sees: one button leads into the lobby.

local Login = include('Game.Network.Login')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local QuestionPanel = include('Game.UI.QuestionPanel')
local Session = include('Game.Data.Session')
local Texts = include('Game.UI.Texts')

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
  say(isBusy and Texts.Connecting or nil)
end

local TROUBLES = {
  [Login.UNREACHABLE] = Texts.ServerSilent,
  [Login.DISK_FULL] = Texts.DiskFull,
  [Login.FILES_HELD] = Texts.FilesHeld,
  [Login.NOT_SAVED] = Texts.PlayerNotSaved,
}

local signIn

local function onAnswer(result)
  if result == Login.DONE then
    UIPrefabLoad.WaitInitClientData = true
    SceneManager.Instance:GotoScene(SceneType.City)
    return
  end

  setBusy(false)
  if TROUBLES[result] then
    say(TROUBLES[result])
    return
  end

  QuestionPanel.Ask(Texts.UnknownPlayer, Texts.BeginAnew, Texts.Cancel, function()
    signIn(true)
  end)
end

-- A provider is needed once: the login server answers with an account and its secret, as it does for a guest.
function signIn(isNew)
  setBusy(true)
  if not isNew and #Session.Accounts() > 0 then
    Login.Begin(onAnswer)
  elseif LandingMessageControl.FirstWay ~= LandingType.Guest then
    LandingMessageControl.Init(LandingMessageControl.FirstWay)
  else
    Login.Begin(onAnswer, isNew and LandingType.Guest or nil)
  end
end

local function play()
  -- Whoever comes back from a city that could not be loaded is still signed in.
  if G.session.isOpen then
    Session.Drop()
  end

  signIn(false)
end

local function signInWith(way, proof)
  if panel then
    Login.Begin(onAnswer, way, proof)
  end
end

-- The providers' answers.
function AndroidGoogleLoginLobby(code) signInWith(LandingType.Google, code) end
function FaceBookLoginLobby(token) signInWith(LandingType.FaceBook, token) end
function AppleIdLoginLobby(token) signInWith(LandingType.AppleId, token) end

function AppleGameCenterLoginLobby(token)
  local fields = { token.PlayerID, token.BundleId, token.Timestamp, token.Salt, token.Signature, token.PublicKeyUrl }
  signInWith(LandingType.Apple, table.concat(fields, '\n'))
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
  if panel then
    panel:Find('Play').Active = shown
    setBusy(false)
  end
end
