-- The root of the lobby's interface.

local Notices = include('Game.Data.Notices')
local Panels = include('Game.UI.Panels')
local PvpLoadingPanel = include('Game.UI.PvpLoadingPanel')

function Awake(root)
  Panels.SetRoot(root)
  Notices.Listen(root, {
    Searching = PvpLoadingPanel.Open,
    OtherVersion = PvpLoadingPanel.ShowOtherVersion,
    SearchEnded = PvpLoadingPanel.Close,
  })
end

function OnDestroy(root)
  Notices.Forget(root)
end
