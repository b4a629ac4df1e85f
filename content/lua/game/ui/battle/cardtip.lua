-- What a hand card is and does, shown above it: while it is held down, and in a replay after a click.

local Battle = include('Game.Data.Battle')
local CardDetail = include('Game.UI.CardDetail')
local Cards = include('Game.Data.Cards')
local Parts = include('Game.UI.Parts')

local AFTER_CLICK = 3 -- seconds

local panel, tip, timer

function Attach(node)
  panel, tip, timer = node, node:Find('Details'), nil
end

function IsShown()
  return tip.Active
end

function Hide()
  if timer then
    timer:Stop()
  end

  tip.Active = false
end

function Show(card, item)
  local facts = Cards.Get(card.ExcelId)
  local rect, screen = tip:Get('UiRect'), panel:Get('UiRect').Area
  local farthest = (screen.Width - rect.Area.Width) / 2
  Hide()
  tip.Active = true
  rect.Place = Vector2(math.max(-farthest, math.min(farthest, panel:ToLocal(item.Position).X)), rect.Place.Y)
  Parts.Label(tip, 'Name').TextID = facts.name
  Parts.SetLong(tip, 'Intro', facts.intro)
  CardDetail.ShowValues(tip:Find('Values'), facts.values)
end

-- Cards of a replay take no long press.
function OnClick(card, item)
  if Battle.IsReplay() then
    Show(card, item)
    timer = Parts.After(panel, AFTER_CLICK, function() tip.Active = false end)
  end
end
