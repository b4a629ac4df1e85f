-- Who plays. While the session is open, a lost connection to the lobby is taken up again.

local Battle = include('Game.Data.Battle')
local Login = include('Game.Network.Login')
local NetWorkBroken = include('Game.UI.NetWorkBroken')

-- Among the settings. Behind the account in use stand the others, numbered from 2 on: each server has accounts of its own.
-- None is ever deleted, since the secret is the only key to it, and a server that has forgotten it may remember.
local ACCOUNT, SECRET, SERVER = GameSetting.LOGIN_USER_NAME, 'LoginToken', 'LoginServer'
local HOME = 'HomeServer' -- where he has played first

SOUNDS, MUSIC = 0, 1 -- kinds of volume

local isStored = true -- the key to the account in use is on the disk

local function accountAt(place)
  local number = place > 1 and place or ''
  return {
    place = place,
    account = Settings.Get(ACCOUNT .. number, ''),
    secret = Settings.Get(SECRET .. number, ''),
    server = Settings.Get(SERVER .. number, ''),
  }
end

local function put(place, known)
  local number = place > 1 and place or ''
  Settings.Protect(SECRET .. number)
  Settings.Set(ACCOUNT .. number, known.account)
  Settings.Set(SECRET .. number, known.secret)
  Settings.Set(SERVER .. number, known.server)
end

local function allAccounts()
  local all = { accountAt(1) }
  while Settings.Has(ACCOUNT .. #all + 1) do
    table.insert(all, accountAt(#all + 1))
  end

  return all
end

-- Those that the server may know, the one in use first. One from before servers had names may belong to any, and a server
-- without a name may be the one where he is at home.
function Accounts()
  local server = XNRMessageControl.ServerList.Name
  local accounts = {}
  for place, known in ipairs(allAccounts()) do
    local isPossible = known.server == server or known.server == '' or server == '' and place == 1
    if isPossible and known.account ~= '' then
      table.insert(accounts, known)
    end
  end

  return accounts
end

-- From now on this one is in use, and signs the player in the next time. False when it cannot be stored on the disk.
function Remember(account, secret)
  local all, server = allAccounts(), XNRMessageControl.ServerList.Name
  local old
  for _, known in ipairs(all) do
    if known.account == account and known.secret == secret then
      old = known
      break
    end
  end

  local isFirst = #all == 1 and all[1].account == ''
  if Settings.Get(HOME, '') == '' and (isFirst or old and old.server == '') then
    Settings.Set(HOME, server)
  end

  if all[1].account ~= '' and old ~= all[1] then
    put(old and old.place or #all + 1, all[1])
  end

  put(1, { account = account, secret = secret, server = server })
  Repo.I.m_AccountName = account -- the console shows it
  isStored = isStored and old ~= nil or Settings.Save()
  return isStored
end

-- The lobby has let the player in. False when another program holds his files: he would play without his options.
function Open(player)
  local client, session = Client.Instance, G.session
  if session.isOpen and client.GlobalId == player then
    session.isLost = false
    return true
  end

  local server = Settings.Get(SERVER, '')
  client.Server = server ~= Settings.Get(HOME, '') and server or ''
  client.GlobalId = player
  client.UserId = player
  local isRead = UserPrefsData.Instance:ReadUserPrefsData()
    and ChatData.Instance:ReadChatList()
    and ArmyGroupChatData.Instance:ReadChatList()
  if not isRead then
    client.GlobalId = -1
    return false
  end

  -- What could not be sent for one player is not sent for another.
  local name = server .. ' ' .. player
  if session.name ~= name then
    session.name, session.changes = name, {}
    NetworkManager.Instance:ForgetRequests()
  end

  session.isOpen, session.isLost, client.IsInited = true, false, false
  CrashReporterInitialize.LogEventForLogin()
  REC_RecordData.Instance:LoadRecordList()

  local setting = GameSetting.Instance
  setting:SliderChaneVolume(MUSIC, setting.MusicVolume)
  setting:SliderChaneVolume(SOUNDS, setting.SoundVolume)
  setting.PauseSound = setting.SoundVolume == 0 -- the machine's switches follow whoever plays
  setting.PauseMusic = setting.MusicVolume == 0
  return true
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
  G.reward, G.leftRoom = nil, nil -- the next player has his own, and the same one may still come back to his battle
end

-- Back to the start. The text tells the player why, if he did not ask for it.
function Close(reason)
  Drop()
  G.session.farewell = reason
  SceneManager.Instance:GotoScene(SceneType.Login)
end
