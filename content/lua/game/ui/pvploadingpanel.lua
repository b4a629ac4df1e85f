-- Waiting for an opponent. Nothing opens it before there are battles; the loading lobby asks for its template.

local Parts = include('Game.UI.Parts')

function Awake(panel)
  Parts.Press(panel, 'Face/Cancel', OnClickBackButton)
end

function OnClickBackButton()
  NetworkManager.Instance:SendMsg(MsgClientToLobby.IdCancelApply)
end
