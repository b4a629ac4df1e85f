-- What happens to the program, and to its way to the servers.

local Battle = include('Game.Data.Battle')
local Lobby = include('Game.Network.Lobby')
local NetWorkBroken = include('Game.UI.NetWorkBroken')

-- The network is there again, or is another one now.
function ReConnectLobbyServer()
  if G.session.isOpen and NetworkManager.Instance.IsCanReConnectLobbyServer then
    Lobby.Reconnect()
  end
end

function DisplayNetStatus()
  NetWorkBroken.DisplayNetStatus()
end

-- The lobby does not care.
function GamePauseStatusSendToServer(paused) end

-- The computer waits for a player who has left. He goes on himself when he is ready.
function OnApplicationPause(paused)
  if paused then
    Battle.Pause(true)
  end
end
