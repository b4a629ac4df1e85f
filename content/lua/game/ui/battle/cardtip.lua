-- What a hand card is and does, shown above it: while it is held down, and in a replay after a click.

local Battle = include('Game.Data.Battle')
local CardDetail = include('Game.UI.CardDetail')
local Cards = include('Game.Data.Cards')
local Parts = include('Game.UI.Parts')

local AFTER_CLICK = 3 -- seconds
local READING = 0.6   -- seconds; shorter looks come from slow clicks

local panel, tip, timer
local shownAt, wasRead

function Attach(node)
  panel, tip, timer = node, node:Find('Details'), nil
end

function IsShown()
  return tip.Active
end

function Hide()
  wasRead = tip.Active and Clock.RealNow - shownAt > READING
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
  tip.Active, shownAt = true, Clock.RealNow
  rect.Place = Vector2(math.max(-farthest, math.min(farthest, panel:ToLocal(item.Position).X)), rect.Place.Y)
  Parts.Label(tip, 'Name').TextID = facts.name
  Parts.SetLong(tip, 'Intro', facts.intro)
  CardDetail.ShowValues(tip:Find('Values'), facts.values)
end

-- Cards of a replay take no long press. In a battle to let go of a card that was read is a click, too: the hand is locked
-- for that moment, or it would be picked up. The tutorial locks the hand itself.
function OnClick(card, item)
  if Battle.IsReplay() then
    Show(card, item)
    timer = Parts.After(panel, AFTER_CLICK, function() tip.Active = false end)
  elseif wasRead and not SelectCardGridItem.isLockCard and not Room.Current.IsGuideScene then
    SelectCardGridItem.SetLockCard(true)
    LuaTimer.Add(0, function() SelectCardGridItem.SetLockCard(not Battle.IsFighting()) end)
  end
end
