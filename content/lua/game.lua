-- Runs once, when all data are loaded.

local CardTip = include('Game.UI.Battle.CardTip')
local CityPanelTop = include('Game.UI.CityPanelTop')
local Placing = include('Game.UI.Battle.Placing')

function Startup()
  Client.Instance.ChangeLevelHandler = CityPanelTop.Refresh
  Client.Instance.ChangeExpHandler = CityPanelTop.Refresh
  FunctionToLua.UseCardEnergyNotEnough = Placing.OnTooDear
  SelectCardGridItem.ClickCard = CardTip.OnClick
  SelectCardGridItem.LongPre = CardTip.Show
  SelectCardGridItem.LongPreUp = CardTip.Hide
end
