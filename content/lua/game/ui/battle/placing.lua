-- The line above the hand, which says what to do with a card, and why it cannot be played.
-- It also lets a card that was clicked follow the mouse, as a dragged one does.

local Battle = include('Game.Data.Battle')
local CardTip = include('Game.UI.Battle.CardTip')
local Colors = include('Game.UI.Colors')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local LINGERS = 1.8 -- seconds that a refusal stays after the card has gone back

local panel
local held               -- the selected card
local objection          -- the text that is against playing it where it points
local refusal, refusedAt -- the last objection that cost the player a try
local hasPlayed
local shown

local function sound(name)
  Parts.Sound(panel, 'Sounds/' .. name)
end

local function refuse(text)
  refusal, refusedAt = text, Clock.RealNow
  sound('Refuse')
end

local function show(text, isWarning)
  if text == shown then
    return
  end

  shown = text
  panel:Find('Hint').Active = text ~= nil
  if text then
    Parts.Label(panel, 'Hint/Text').TextID = text
    Parts.Label(panel, 'Hint/Text').color = isWarning and Colors.Warning or Colors.Cream
  end
end

-- Over the interface it only waits, so that a click there does not drop it.
local function followMouse(placement)
  if Input.IsHeld then
    return
  end

  local isOverMap = not ClickIsOverUI.Instance:IsPointerOverUIObject()
  placement.TouchState = isOverMap and ENUM_TOUCH_STATE.ENUM_TOUCH_MOVE or ENUM_TOUCH_STATE.ENUM_TOUCH_DOWN
end

local function objectionToPlace(placement, player)
  local isFound, point, layer = placement:GetWorldPosByTouch(placement.layerMaskList)
  if not isFound or placement:TakesCard(point, layer) then
    return nil
  elseif layer == placement.m_lineLayer then
    return Texts.OffTheBoard
  end

  local canAdvance = (player.FarthestFrontLinePosition - player.FrontLinePosition) * player.EnemyDir > 0
  return canAdvance and Texts.TooFar or Texts.TooCloseToBase
end

local function onLetGo(card, player)
  if card.IsUsingHandCard or not player:IsCardExistByCardId(card.CardId) then
    hasPlayed, refusal = true, nil
    sound('Drop')
  elseif objection then
    refuse(objection)
  end
end

local function follow(card, player)
  if card and card ~= held then
    refusal = nil
    sound('Lift')
  elseif held and not card then
    onLetGo(held, player)
  end

  held, objection = card, nil
  if card then
    followMouse(BattleSelectPanel.Instance)
    objection = objectionToPlace(BattleSelectPanel.Instance, player)
  end
end

function Attach(node)
  panel = node
  held, objection, refusal, hasPlayed, shown = nil, nil, nil, false, nil
end

function Tick()
  if Battle.IsReplay() then
    return
  end

  local player = Room.Current.LocalPlayer
  follow(player:GetSelectedHandCard(), player)
  if SelectCardGridItem.isLockCard or CardTip.IsShown() then
    show(nil)
  elseif objection then
    show(objection, true)
  elseif held and player:GetEnergy() < held.Cost then
    show(Texts.NoEnergy, true)
  elseif refusal and Clock.RealNow - refusedAt < LINGERS then
    show(refusal, true)
  elseif Room.Current.IsGuideScene then
    show(nil) -- the captain says what to do
  elseif held then
    show(Texts.PlaceCard)
  else
    show(not hasPlayed and Texts.PickCard or nil)
  end
end

function PutCardBack()
  local player = Room.Current and Room.Current.LocalPlayer
  if player and player:HasSelectedHandCard() then
    held = nil
    player:DeselectHandCard(NpcCardManager.GetSelectCardId())
    BattleSelectPanel.Instance:SendTouchStateNormal()
  end
end

-- The card stays selected, and the line says so for as long as it is true.
function OnTooDear()
  sound('Refuse')
end

function OnRefused(player)
  if player.IsLocalPlayer then
    refuse(Texts.CardRefused)
  end
end
