-- The first module to run. All modules run a second time, with new tables and functions, once the data are
-- loaded: what has to last is kept in G.

function Startup()
  G.session = { isOpen = false, changes = {} } -- see Game.Data.Session and Game.Network.Lobby
  G.listeners = {}               -- see Game.Data.Notices
  G.battle = {}                  -- see Game.Data.Battle
  G.panels = {}                  -- see Game.UI.Panels

  if IPLocation.ServiceUrl ~= '' then
    IPLocation.Ip_Location(IPLocation.ServiceUrl)
  end
end
