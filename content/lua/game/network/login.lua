-- The way into the lobby: the login server checks the account and gives a ticket, for which the lobby lets
-- the player in. There is one attempt at a time, G.attempt.

local L = include('Game.Network.Layout')
local Message = include('Game.Network.Message')
local Session = include('Game.Data.Session')

local SIGN_IN, SIGN_IN_RESULT, ENTER_LOBBY, GAME_VERSION = 32001, 33001, 20001, 20061

-- How an attempt can end.
DONE, UNREACHABLE, UNKNOWN_ACCOUNT, DISK_FULL, FILES_HELD, NOT_SAVED = 0, 1, 2, 3, 4, 5

local SIGNED_IN, UNKNOWN, NO_NEW_PLAYER, NO_ROOM = 0, 1, 2, 3 -- answers
local FAILURES = { [UNKNOWN] = UNKNOWN_ACCOUNT, [NO_NEW_PLAYER] = NOT_SAVED, [NO_ROOM] = DISK_FULL }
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

-- Asking for the list of servers also starts the one that comes with the game. Who only takes his session up again has
-- no need of a new list.
local function findServers(next)
  local attempt, servers = G.attempt, XNRMessageControl.ServerList
  if G.session.isOpen and servers.LoginPort ~= 0 then
    next()
    return
  end

  servers.LoginPort = 0
  PatchList.Instance:Reload()
  LuaTimer.Add(GLANCE, GLANCE, function()
    if G.attempt ~= attempt then
      return false
    elseif servers.LoginPort ~= 0 then
      next()
    elseif XNRMessageControl.IsAsking then
      return true
    else
      finish(UNREACHABLE)
    end

    return false
  end)
end

local function connect()
  local servers = XNRMessageControl.ServerList
  NetworkManager.Instance:ConnectLoginServer(servers.LoginIp, servers.LoginPort)
end

local function sendAccount()
  local attempt = G.attempt
  local known = attempt.accounts[1] or { account = '', secret = '' }
  Message.Send(SIGN_IN, function(body)
    body:WriteByte(attempt.way or LandingType.Guest)
    body:WriteString(known.account)
    body:WriteLongString(attempt.proof or known.secret)
  end)
end

local function signIn()
  local attempt = G.attempt
  attempt.accounts = attempt.way and {} or Session.Accounts()

  -- Another server may have come in the place of the one that he was at. There he is somebody else, or nobody.
  if G.session.isOpen then
    local inUse = attempt.accounts[1]
    if not inUse or inUse.place > 1 then
      finish(UNKNOWN_ACCOUNT)
      return
    end

    attempt.accounts = { inUse }
  end

  sendAccount()
end

-- Tells finished how it ended. A provider's LandingType and proof take the place of the stored accounts, and Guest alone
-- makes a new one.
function Begin(finished, way, proof)
  if G.attempt then
    return
  end

  local attempt = { finished = finished, way = way, proof = proof }
  G.attempt = attempt
  attempt.timer = LuaTimer.Add(LONGEST, function() finish(UNREACHABLE) end)
  findServers(connect)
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

-- Accounts are kept under the server's name, and another server may have come since the list was read. Read once more
-- while the connection holds, it is that of the server at the other end.
function OnLoginServer()
  G.attempt.awaits = 'login'
  findServers(signIn)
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
  local attempt = G.attempt
  if not attempt then
    return
  end

  if answer.result == UNKNOWN and #attempt.accounts > 1 then
    table.remove(attempt.accounts, 1)
    sendAccount()
    return
  end

  -- What is remembered here is the only key to the account.
  if answer.result ~= SIGNED_IN or answer.account == '' or answer.secret == '' then
    finish(FAILURES[answer.result] or UNREACHABLE)
    return
  end

  -- Only a guest's account is known to be new: a provider's may have been used on another machine.
  if #attempt.accounts == 0 and not attempt.proof then
    CrashReporterInitialize.LogEventForSignUp('method', 'guest')
  end

  if not Session.Remember(answer.account, answer.secret) then
    finish(Settings.IsDiskFull and DISK_FULL or NOT_SAVED)
    return
  end

  attempt.player, attempt.ticket, attempt.awaits = answer.player, answer.ticket, nil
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

  -- First of all, since the lobby may lead back to a battle, and that must be the same here.
  Message.Send(GAME_VERSION, function(body)
    body:WriteString(ResourceBundleManager.Instance.BattleFingerprint)
  end)
  finish(Session.Open(G.attempt.player) and DONE or FILES_HELD)
end

Handlers = {
  [SIGN_IN_RESULT] = Message.Handler('SignInResult', SignInResult, onSignInResult),
  [MsgLobbyToClient.IdEnterGameResult] = Message.Handler('EnterGameResult', L.U8, onEnterGameResult),
}

RequestNames = { [SIGN_IN] = 'SignIn', [ENTER_LOBBY] = 'EnterLobby', [GAME_VERSION] = 'GameVersion' }
