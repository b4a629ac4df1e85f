-- What the network tells the scripts: messages, and connections that come and go.

local Login = include('Game.Network.Login')
local Lobby = include('Game.Network.Lobby')

function OnStartup() end

function OnReceiveMessage(id, body, version)
  local handle = Login.Handlers[id] or Lobby.Handlers[id]
  if handle then
    handle(body)
  else
    print('No handler for message ' .. id)
  end
end

function OnConnectLoginServer() Login.OnLoginServer() end
function OnConnectLoginServerFailed() Login.OnFailure() end
function OnDisConnectLoginServer() Login.OnLost('login') end

function OnConnectLobbyServer() Login.OnLobbyServer() end
function OnConnectLobbyServerFailed() Login.OnFailure() end
function OnDisConnectLobbyServer()
  Login.OnLost('lobby')
  Lobby.OnLost()
end

-- There are no battles yet.
function OnConnectRoomServer() end
function OnConnectRoomServerFailed() end
function OnDisConnectRoomServer() end

-- Names for the log.

local function namedIn(names)
  return function(id) return names[id] or tostring(id) end
end

ID_ClientToLogin = namedIn { [Login.SIGN_IN] = 'SignIn' }
ID_LoginToClient = namedIn { [Login.SIGN_IN_RESULT] = 'SignInResult' }
ID_ClientToLobby = namedIn(Lobby.RequestNames)
ID_LobbyToClient = namedIn(Lobby.AnswerNames)
ID_ClientToRoom = namedIn {}
ID_RoomToClient = namedIn {}
