-- What happens to the program, and to its way to the servers.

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

-- These two serve battles, which do not exist yet.
function GamePauseStatusSendToServer(paused) end
function OnApplicationPause(paused) end
