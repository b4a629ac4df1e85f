-- What the network tells the scripts: messages, and connections that come and go.

local Lobby = include('Game.Network.Lobby')
local Login = include('Game.Network.Login')
local Message = include('Game.Network.Message')
local RoomMessages = include('Game.Network.Room')
local Way = include('Game.Network.Way')

local function handlerOf(id)
  return RoomMessages.Handlers[id] or Lobby.Handlers[id] or Login.Handlers[id]
end

-- The first connection waits for the login screen.
function OnStartup() end

function OnReceiveMessage(id, body, version)
  local handler = handlerOf(id)
  if handler then
    Message.Deliver(handler, body)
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

function OnConnectRoomServer() Way.OnConnected() end
function OnConnectRoomServerFailed() end -- the way is tried again by itself
function OnDisConnectRoomServer() Way.OnLost() end

-- Names for the log.

local function nameOfRequest(id)
  return RoomMessages.RequestNames[id] or Lobby.RequestNames[id] or Login.RequestNames[id] or tostring(id)
end

local function nameOfAnswer(id)
  local handler = handlerOf(id)
  return handler and handler.name or tostring(id)
end

ID_ClientToLogin, ID_ClientToLobby, ID_ClientToRoom = nameOfRequest, nameOfRequest, nameOfRequest
ID_LoginToClient, ID_LobbyToClient, ID_RoomToClient = nameOfAnswer, nameOfAnswer, nameOfAnswer
