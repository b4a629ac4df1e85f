-- Runs while a battle loads.

local Preload = include('Game.UI.Preload')

function StartLoad()
  Preload.Begin({ 'Battle/GuidePanel', 'Battle/ResultPanel' })
end
