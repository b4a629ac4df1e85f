-- Who plays. While the session is open, a lost connection to the lobby is taken up again.

local Battle = include('Game.Data.Battle')
local Login = include('Game.Network.Login')
local NetWorkBroken = include('Game.UI.NetWorkBroken')

local ACCOUNT, SECRET, SERVER = GameSetting.LOGIN_USER_NAME, 'LoginToken', 'LoginServer' -- among the settings

SOUNDS, MUSIC = 0, 1 -- kinds of volume

function Account()
  return Settings.Get(ACCOUNT, '')
end

function Secret()
  return Settings.Get(SECRET, '')
end

-- True if there was an account.
local function move(from, to)
  local account, secret = Settings.Get(ACCOUNT .. from, ''), Settings.Get(SECRET .. from, '')
  Settings.Delete(ACCOUNT .. from)
  Settings.Delete(SECRET .. from)
  if account == '' then
    return false
  end

  Settings.Protect(SECRET .. to)
  Settings.Set(ACCOUNT .. to, account)
  Settings.Set(SECRET .. to, secret)
  return true
end

-- Before signing in. Each server has accounts of its own: that of another waits under "@" and its name. One from
-- before servers had names waits under "@" alone, and is tried where there is no other.
function Visit()
  local last, server = Settings.Get(SERVER, ''), XNRMessageControl.ServerList.Name
  if server ~= '' and server ~= last then
    move('', '@' .. last)
    local isOwn = move('@' .. server, '') or not move('@', '')
    Settings.Set(SERVER, isOwn and server or '')
  end
end

-- They sign the player in the next time.
function Remember(account, secret)
  Settings.Set(ACCOUNT, account)
  Settings.Set(SECRET, secret)
  Settings.Set(SERVER, XNRMessageControl.ServerList.Name)
  Repo.I.m_AccountName = account -- the console shows it
end

-- This server does not know the account. Another one may.
function Forget()
  local last, server = Settings.Get(SERVER, ''), XNRMessageControl.ServerList.Name
  if server ~= last then
    move('', '@' .. last)
    Settings.Set(SERVER, server)
  end

  Settings.Delete(ACCOUNT)
  Settings.Delete(SECRET)
end

-- The lobby has let the player in.
function Open(player)
  local isBack = G.session.isOpen and Client.Instance.GlobalId == player
  G.session.isOpen, G.session.isLost = true, false
  if isBack then
    return
  end

  CrashReporterInitialize.LogEventForLogin()
  Client.Instance.IsInited = false
  Client.Instance.GlobalId = player
  Client.Instance.UserId = player
  UserPrefsData.Instance:ReadUserPrefsData()
  ChatData.Instance:ReadChatList()
  ArmyGroupChatData.Instance:ReadChatList()
  REC_RecordData.Instance:LoadRecordList()

  local setting = GameSetting.Instance
  setting:SliderChaneVolume(MUSIC, setting.MusicVolume)
  setting:SliderChaneVolume(SOUNDS, setting.SoundVolume)
  setting.PauseSound = setting.SoundVolume == 0 -- the machine's switch follows whoever plays
end

-- The lobby has sent the player's cards and decks.
function HasData()
  return Client.Instance.IsInited
end

-- Signs the player out, wherever he is; account and decks stay.
function Drop()
  G.session.isOpen = false
  Login.Stop() -- it would sign him in again
  NetWorkBroken.TimeResume()
  NetworkManager.Instance:DisconnectLobbyServer()
  Client.Instance.GlobalId = -1
  Battle.Forget()
end

-- Back to the start. The text tells the player why, if he did not ask for it.
function Close(reason)
  Drop()
  G.session.farewell = reason
  SceneManager.Instance:GotoScene(SceneType.Login)
end
