-- The way into the lobby: the login server checks the account and gives a ticket, for which the lobby lets
-- the player in. There is one attempt at a time, G.attempt.

local Message = include('Game.Network.Message')
local Session = include('Game.Data.Session')

SIGN_IN, SIGN_IN_RESULT, ENTER_LOBBY = 32001, 33001, 20001

-- How an attempt can end.
DONE, UNREACHABLE, UNKNOWN_ACCOUNT = 0, 1, 2

local GUEST = 2
local LONGEST = 10000 -- milliseconds for the whole way
local GLANCE = 100    -- milliseconds between two looks at the list of servers

local function finish(result)
  local attempt = G.attempt
  if not attempt then
    return
  end

  G.attempt = nil
  LuaTimer.Delete(attempt.timer)
  if result ~= DONE then
    NetworkManager.Instance:DisconnectLoginServer()
    NetworkManager.Instance:DisconnectLobbyServer()
  end

  if result == UNREACHABLE then
    XNRMessageControl.ServerList.LoginPort = 0 -- the servers may have moved
  end

  attempt.finished(result)
end

local function connect()
  local servers = XNRMessageControl.ServerList
  NetworkManager.Instance:ConnectLoginServer(servers.LoginIp, servers.LoginPort)
end

-- Asking for the list of servers also starts the one that comes with the game.
local function findServers(attempt)
  PatchList.Instance:Reload()
  LuaTimer.Add(GLANCE, GLANCE, function()
    if G.attempt ~= attempt then
      return false
    elseif XNRMessageControl.ServerList.LoginPort == 0 then
      return true
    end

    connect()
    return false
  end)
end

-- Tells finished how it ended.
function Begin(finished)
  if G.attempt then
    return
  end

  local attempt = { finished = finished }
  G.attempt = attempt
  attempt.timer = LuaTimer.Add(LONGEST, function() finish(UNREACHABLE) end)
  if XNRMessageControl.ServerList.LoginPort == 0 then
    findServers(attempt)
  else
    connect()
  end
end

function OnFailure()
  finish(UNREACHABLE)
end

-- The game itself leaves the login server for the lobby, and the loss of an older connection may come late: only
-- the server whose answer is missing matters.
function OnLost(server)
  if G.attempt and G.attempt.awaits == server then
    finish(UNREACHABLE)
  end
end

function OnLoginServer()
  G.attempt.awaits = 'login'
  Message.Send(SIGN_IN, function(body)
    body:WriteByte(GUEST)
    body:WriteString(Session.Account())
    body:WriteLongString(Session.Secret())
  end)
end

function OnLobbyServer()
  G.attempt.awaits = 'lobby'
  Message.Send(ENTER_LOBBY, function(body)
    body:WriteInt(G.attempt.player)
    body:WriteLongString(G.attempt.ticket)
  end)
end

local function onSignInResult(body)
  local result, player = body:ReadByte(), body:ReadInt()
  if not G.attempt then
    return
  elseif result ~= 0 then
    finish(UNKNOWN_ACCOUNT)
    return
  end

  Session.Remember(body:ReadString(), body:ReadLongString())
  local host, port = body:ReadString(), body:ReadUShort()
  G.attempt.player, G.attempt.ticket, G.attempt.awaits = player, body:ReadLongString(), nil
  NetworkManager.Instance.LobbyConnection.PacketManager.EncodeData = body:ReadUShort()
  NetworkManager.Instance:ConnectLobbyServer(host, port)
end

local function onEnterGameResult(body)
  if not G.attempt then
    return
  elseif body:ReadByte() ~= 0 then
    finish(UNREACHABLE)
    return
  end

  Session.Open(G.attempt.player)
  finish(DONE)
end

Handlers = {
  [SIGN_IN_RESULT] = onSignInResult,
  [MsgLobbyToClient.IdEnterGameResult] = onEnterGameResult,
}
