-- Runs once, when all data are loaded.

local CityPanelTop = include('Game.UI.CityPanelTop')

function Startup()
  Client.Instance.ChangeLevelHandler = CityPanelTop.Refresh
  Client.Instance.ChangeExpHandler = CityPanelTop.Refresh
end
