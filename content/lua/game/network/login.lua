-- The way into the lobby: the login server checks the account and gives a ticket, for which the lobby lets
-- the player in. There is one attempt at a time, G.attempt.

local L = include('Game.Network.Layout')
local Message = include('Game.Network.Message')
local Session = include('Game.Data.Session')

local SIGN_IN, SIGN_IN_RESULT, ENTER_LOBBY = 32001, 33001, 20001

-- How an attempt can end.
DONE, UNREACHABLE, UNKNOWN_ACCOUNT = 0, 1, 2

local SIGNED_IN, UNKNOWN = 0, 1 -- answers; any other means "not now"
local LONGEST = 10000 -- milliseconds for the whole way
local GLANCE = 100    -- milliseconds between two looks at the list of servers

-- Gives up the attempt under way, and returns it. Whoever waits for it is told nothing.
function Stop()
  local attempt = G.attempt
  if attempt then
    G.attempt = nil
    LuaTimer.Delete(attempt.timer)
    NetworkManager.Instance:DisconnectLoginServer()
  end

  return attempt
end

local function finish(result)
  local attempt = Stop()
  if not attempt then
    return
  end

  if result ~= DONE then
    NetworkManager.Instance:DisconnectLobbyServer()
  end

  if result == UNREACHABLE then
    XNRMessageControl.ServerList.LoginPort = 0 -- the servers may have moved
  end

  attempt.finished(result)
end

local function connect()
  local servers = XNRMessageControl.ServerList
  Session.Visit()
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

-- Tells finished how it ended. A provider's LandingType and proof take the place of the stored account.
function Begin(finished, way, proof)
  if G.attempt then
    return
  end

  local attempt = { finished = finished, way = way, proof = proof }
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
    body:WriteByte(G.attempt.way or LandingType.Guest)
    body:WriteString(Session.Account())
    body:WriteLongString(G.attempt.proof or Session.Secret())
  end)
end

function OnLobbyServer()
  G.attempt.awaits = 'lobby'
  Message.Send(ENTER_LOBBY, function(body)
    body:WriteInt(G.attempt.player)
    body:WriteLongString(G.attempt.ticket)
  end)
end

local SignInResult = L.Record {
  'result', L.U8, 'player', L.I32, 'account', L.TEXT, 'secret', L.LONG_TEXT,
  'host', L.TEXT, 'port', L.U16, 'ticket', L.LONG_TEXT, 'seed', L.U16,
}

local function onSignInResult(answer)
  if not G.attempt then
    return
  end

  -- What is remembered here is the only key to the account.
  if answer.result ~= SIGNED_IN or answer.account == '' or answer.secret == '' then
    finish(answer.result == UNKNOWN and UNKNOWN_ACCOUNT or UNREACHABLE)
    return
  end

  -- Only a guest's account is known to be new: a provider's may have been used on another machine.
  if Session.Account() == '' and not G.attempt.way then
    CrashReporterInitialize.LogEventForSignUp('method', 'guest')
  end

  Session.Remember(answer.account, answer.secret)
  G.attempt.player, G.attempt.ticket, G.attempt.awaits = answer.player, answer.ticket, nil
  NetworkManager.Instance.LobbyConnection.PacketManager.EncodeData = answer.seed
  NetworkManager.Instance:ConnectLobbyServer(answer.host, answer.port)
end

local function onEnterGameResult(result)
  if not G.attempt or G.attempt.awaits ~= 'lobby' then
    return
  elseif result ~= SIGNED_IN then
    finish(UNREACHABLE)
    return
  end

  Session.Open(G.attempt.player)
  finish(DONE)
end

Handlers = {
  [SIGN_IN_RESULT] = Message.Handler('SignInResult', SignInResult, onSignInResult),
  [MsgLobbyToClient.IdEnterGameResult] = Message.Handler('EnterGameResult', L.U8, onEnterGameResult),
}

RequestNames = { [SIGN_IN] = 'SignIn', [ENTER_LOBBY] = 'EnterLobby' }
