-- The connection to the battle server. G.way has the address and the token of the battle, for as long as the player is in
-- it or on his way there. A connection that does not come, or is lost, is tried again for a while: between people until
-- the server gives up on the player. The computer waits longer, and the lobby leads back to it.

local Battle = include('Game.Data.Battle')
local Message = include('Game.Network.Message')
local NetWorkBroken = include('Game.UI.NetWorkBroken')
local Notices = include('Game.Data.Notices')

local PERIOD, LONGEST, LONGEST_BETWEEN_PEOPLE = 2000, 30000, 60000 -- milliseconds
local MOST_PERIODS = 3 -- for one attempt

local function stopTrying(way)
  if way.tries then
    LuaTimer.Delete(way.tries)
    LuaTimer.Delete(way.deadline)
    way.tries = nil
  end
end

-- While nothing passes, the system repeats its question ever more rarely, in the end once in half a minute. So an attempt
-- that gets no answer is soon given up for a new one.
local function keepTrying(way)
  local network, periods = NetworkManager.Instance, 0
  local function try()
    periods = network.IsRoomConnecting and periods + 1 or 0
    if periods == MOST_PERIODS then
      network:DisconnectRoomServer()
    end

    if periods == MOST_PERIODS or network.IsCanReConnectRoomServer then
      periods = 0
      network:ConnectRoomServer(way.host, way.port)
    end

    return true
  end

  if not way.tries then
    local isBetweenPeople = Room.Current and Room.Current.IsLockstep
    way.tries = LuaTimer.Add(PERIOD, PERIOD, try)
    way.deadline = LuaTimer.Add(isBetweenPeople and LONGEST_BETWEEN_PEOPLE or LONGEST, Battle.OnUnreachable)
    try()
  end
end

local function showSign(way, isShown)
  if isShown == (way.hasSign == true) then
    return
  end

  way.hasSign = isShown
  if isShown then
    NetWorkBroken.DisplayNetStatus()
  else
    NetWorkBroken.TimeResume()
  end
end

local function showTrouble(way, isTroubled)
  showSign(way, isTroubled)
  if isTroubled ~= (way.isTroubled == true) then
    way.isTroubled = isTroubled
    Notices.Raise('ConnectionChanged', not isTroubled)
  end
end

function Close()
  local way = G.way
  if way then
    G.way = nil
    stopTrying(way)
    showTrouble(way, false)
    NetworkManager.Instance:DisconnectRoomServer()
  end
end

function Open(way, skins)
  Close()
  G.way = { host = way.host, port = way.port, room = way.room, token = way.token, skins = skins }
  keepTrying(G.way)
end

-- The server hears the player, and he has missed nothing.
function IsUp()
  return G.way ~= nil and G.way.tries == nil
end

function OnCaughtUp()
  if G.way then
    stopTrying(G.way)
    showTrouble(G.way, false)
  end
end

-- Key frames stay away, or come again. That may pass by itself, so a card in the player's hand stays there.
function OnSilence(isSilent)
  if IsUp() then
    showSign(G.way, isSilent)
  end
end

-- The connection may be open and silent. Its loss starts the way back.
function Renew()
  if IsUp() and not Battle.Result() then
    NetworkManager.Instance:DisconnectRoomServer()
  end
end

function OnConnected()
  local way = G.way
  if not way then
    NetworkManager.Instance:DisconnectRoomServer()
    return
  end

  way.isConnected = true
  Message.Send(MsgClientToRoom.IdEnterRoom, function(body)
    body:WriteInt64(way.room)
    body:WriteInt(Client.Instance.GlobalId)
    body:WriteLongString(way.token)
    body:WriteBoolean(Room.Current ~= nil)
    body:WriteShort(Room.Current and G.battle.lastKeyFrame or -1)
    body:WriteByte(#way.skins)
    for _, skin in ipairs(way.skins) do
      body:WriteInt(skin)
    end
  end)
end

-- The room has stopped its clock by now.
function OnLost()
  local way = G.way
  if not way or not way.isConnected then
    return
  end

  way.isConnected = false
  local room = Room.Current
  if room and G.battle.isOver then
    -- The last steps need no server, and it hangs up on who stays long at the result.
    if room.IsLockstep then
      room:DealFpsStatus() -- who is still far behind goes on at his speed
    else
      room:Resume()
    end

    return
  end

  Battle.HoldClock()
  keepTrying(way)
  showTrouble(way, room ~= nil)
end
