-- The upper bar of the lobby: who plays, and the options.

local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')

local panel

function Awake(node)
  panel = node
  Parts.Press(panel, 'Options', function() Panels.Open('OptionsPanel') end)
  Refresh()

  -- Once in a run. The answer may have come when the player had left the lobby.
  if XNRMessageControl.LoadAnnouncementDataFinish then
    ShowAnnouncementLobby(true)
  else
    XNRMessageControl.InitAnnouncement()
  end
end

function OnDestroy()
  panel = nil
end

function Refresh()
  if not panel then
    return
  end

  local client = Client.Instance
  local step = TableTool.GetExpData(client.Level)
  Parts.Label(panel, 'Player/Name').text = client.Name
  Parts.Label(panel, 'Player/Level/Number').text = client.Level
  panel:Find('Player/Experience'):Get('Slider').Value = step and client.Exp / step.Exp or 1
end

-- The operator has a new notice.
function ShowAnnouncementLobby(shown)
  if shown and panel then
    XNRMessageControl.ShowAnnouncementLobby(panel, nil, nil)
  end
end
