-- Who plays. While the session is open, a lost connection to the lobby is taken up again.

local Battle = include('Game.Data.Battle')
local Login = include('Game.Network.Login')
local NetWorkBroken = include('Game.UI.NetWorkBroken')

local SECRET = 'LoginToken' -- among the settings

SOUNDS, MUSIC = 0, 1 -- kinds of volume

function Account()
  return Settings.Get(GameSetting.LOGIN_USER_NAME, '')
end

function Secret()
  return Settings.Get(SECRET, '')
end

-- They sign the player in the next time.
function Remember(account, secret)
  Settings.Set(GameSetting.LOGIN_USER_NAME, account)
  Settings.Set(SECRET, secret)
  Repo.I.m_AccountName = account -- the console shows it
end

function Forget()
  Settings.Delete(GameSetting.LOGIN_USER_NAME)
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
  G.session.hasData = false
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
  return G.session.hasData == true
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
