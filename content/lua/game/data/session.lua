-- Who plays. While the session is open, a lost connection to the lobby is taken up again.

function Account()
  return Settings.Get(GameSetting.LOGIN_USER_NAME, '')
end

function Secret()
  return Settings.Get('LoginToken', '')
end

-- They sign the player in the next time.
function Remember(account, secret)
  Settings.Set(GameSetting.LOGIN_USER_NAME, account)
  Settings.Set('LoginToken', secret)
end

function Forget()
  Settings.Delete(GameSetting.LOGIN_USER_NAME)
  Settings.Delete('LoginToken')
end

-- The lobby has let the player in.
function Open(player)
  G.session.isOpen, G.session.isLost = true, false
  Client.Instance.GlobalId = player
  Client.Instance.UserId = player
  UserPrefsData.Instance:ReadUserPrefsData()

  local setting = GameSetting.Instance
  setting:SliderChaneVolume(1, setting.MusicVolume)
  setting:SliderChaneVolume(0, setting.SoundVolume)
end

-- Back to the start; account and decks stay. The text tells the player why, if he did not ask for it.
function Close(reason)
  G.session.isOpen = false
  G.session.farewell = reason
  NetworkManager.Instance:DisconnectLobbyServer()
  Client.Instance.GlobalId = -1
  if Room.Current then
    Room.DestoryRoom()
  end

  SceneManager.Instance:GotoScene(SceneType.Login)
end
