-- How the three ends of a battle are shown.

local Battle = include('Game.Data.Battle')
local Colors = include('Game.UI.Colors')
local Texts = include('Game.UI.Texts')

function Look(outcome)
  if outcome == Battle.WON then
    return { text = Texts.Victory, color = Colors.Own, sound = 'Won' }
  elseif outcome == Battle.LOST then
    return { text = Texts.Defeat, color = Colors.Enemy, sound = 'Lost' }
  end

  return { text = Texts.Draw, color = Colors.Stone, sound = 'Draw' }
end
