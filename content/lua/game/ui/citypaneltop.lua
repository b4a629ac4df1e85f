-- The upper bar of the lobby: who plays, the news and the options.

local Battle = include('Game.Data.Battle')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')

local SEEN = 'SeenNotice' -- among the settings: the stamp of the last one that has opened by itself

local panel

local function showNews()
  XNRMessageControl.ShowAnnouncement(panel, function() TipsType.ShowTipsOne(Texts.ServerSilent) end, nil)
end

function Awake(node)
  panel = node
  Parts.Press(panel, 'Options', function() Panels.Open('OptionsPanel') end)
  panel:Find('News').Active = XNRMessageControl.HasNoticeServer
  Parts.Press(panel, 'News', showNews)

  -- Once in a run. The answer may have come when the player had left the lobby.
  if XNRMessageControl.LoadAnnouncementDataFinish then
    ShowAnnouncementLobby(true)
  else
    XNRMessageControl.InitAnnouncement()
  end
end

-- Also when the options close, where the player may have chosen another language.
function OnEnable()
  Refresh()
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
  Parts.Label(panel, 'Player/Name').text = Battle.PlayerName(client.Name)
  Parts.Label(panel, 'Player/Level/Number').text = client.Level
  panel:Find('Player/Experience'):Get('Slider').Value = step and client.Exp / step.Exp or 1
end

-- The operator has a notice. It opens by itself once, and later by its button.
function ShowAnnouncementLobby(shown)
  local stamp = tostring(XNRMessageControl.LatestStamp)
  if shown and panel and Settings.Get(SEEN, '') ~= stamp then
    Settings.Set(SEEN, stamp)
    XNRMessageControl.ShowAnnouncementLobby(panel, nil, nil)
  end
end
