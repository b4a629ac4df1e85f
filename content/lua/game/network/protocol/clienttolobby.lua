-- Which requests to the lobby must be answered.

local Lobby = include('Game.Network.Lobby')

-- While the answer is missing the player sees a sign of trouble; after a new connection it is asked again.
function IsNeedReply(id)
  return id == Lobby.SAVE_DECK
end

-- Asked again after a new connection, too.
function IsNeedBrokenReqMsg(id)
  return false
end
