-- Hears of every message that is sent.

local Lobby = include('Game.Network.Lobby')

local REQUEST_DATA = MsgClientToLobby.IdRequestClinetData

function AddSendMessageID(id)
  if id == REQUEST_DATA then
    Lobby.AwaitData()
  end
end
