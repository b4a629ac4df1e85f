-- The interface of a battle. This hands the battle's notices on to its parts, and ticks those that follow time or
-- the pointer. It is built while the battle loads, and begins when the loading screen has gone.

local Battle = include('Game.Data.Battle')
local BattleClock = include('Game.UI.Battle.Clock')
local BattleMenu = include('Game.UI.BattleMenu')
local CardTip = include('Game.UI.Battle.CardTip')
local Colors = include('Game.UI.Colors')
local Countdown = include('Game.UI.Battle.Countdown')
local Guide = include('Game.Guide')
local Hand = include('Game.UI.Battle.Hand')
local KillLine = include('Game.UI.Battle.KillLine')
local Notices = include('Game.Data.Notices')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Placing = include('Game.UI.Battle.Placing')
local ResultPanel = include('Game.UI.ResultPanel')

local SIDES = { [0] = 'Left', 'Right' } -- of the screen, by player
local HAND_APART, HAND_SCALE = 330, 0.85 -- of the two hands in a replay
local LAST_LOOK = 1.2 -- seconds between the end and the result: a base takes them to fall

local panel
local hands -- by player
local hasBegun

local function showNames()
  for id, side in pairs(SIDES) do
    Parts.Tint(panel, 'Top/' .. side, Colors.OfPlayer(id))
    Parts.Label(panel, 'Top/' .. side .. '/Text').text = Battle.Name(id)
  end
end

local function addHand(path, player)
  local node = panel:Find(path)
  node.Active = true
  hands[player.PlayerId] = Hand.New(node, player, panel:Find('HandCard'))
  return node
end

-- Each hand lies on the side of its player's base.
local function addBothHands(room)
  for id, path in pairs({ [room.LocalPlayerId] = 'Hand', [1 - room.LocalPlayerId] = 'OtherHand' }) do
    local node = addHand(path, room:GetPlayer(id))
    node:Get('UiRect').Place = Vector2(id == 0 and -HAND_APART or HAND_APART, 0)
    node.LocalScale = Vector3(HAND_SCALE, HAND_SCALE, 1)
  end
end

-- A notice of a player's hand goes to that method of it, if the hand is shown.
local function toHand(method)
  return function(player, ...)
    local hand = hands[player.PlayerId]
    if hand then
      hand[method](hand, ...)
    end
  end
end

local function tick()
  BattleClock.Tick()
  Placing.Tick()
  for _, hand in pairs(hands) do
    hand:Tick()
  end
end

local function onStarted()
  if hasBegun then
    Countdown.Finish()
    BattleMenu.OnStarted()
    Guide.Begin()
  end
end

-- What the player has in his hand, or reads.
local function putCardsBack()
  CardTip.Hide()
  Placing.PutCardBack()
end

local function onEnded()
  putCardsBack()
  Countdown.Hide()
  BattleMenu.Hide()
  for _, path in ipairs({ 'Pause', 'Hand', 'OtherHand' }) do
    panel:Find(path).Active = false
  end

  if hasBegun and not Guide.TakesTheEnd(ResultPanel.Open) then
    Parts.After(panel, LAST_LOOK, ResultPanel.Open)
  end
end

function Awake(node)
  local room = Room.Current
  panel, hands, hasBegun = node, {}, false
  Panels.SetRoot(panel)
  if not room then
    return -- the load is being called off
  end

  showNames()
  if Battle.IsReplay() then
    addBothHands(room)
  else
    addHand('Hand', room.LocalPlayer)
  end

  for _, part in ipairs({ BattleClock, BattleMenu, CardTip, Countdown, KillLine, Placing, ResultPanel }) do
    part.Attach(panel)
  end

  panel:Find('Top').Active = not room.IsGuideScene
  panel:Find('Pause').Active = not room.IsGuideScene
  panel:Find('Leave').Active = Battle.IsReplay()
  Parts.Press(panel, 'Pause', BattleMenu.Open)
  Parts.Press(panel, 'Leave', Battle.Leave)
  Notices.Listen(panel, {
    Started = onStarted,
    Ended = onEnded,
    Paused = BattleMenu.OnPaused,
    UnitDied = KillLine.Show,
    CardAdded = toHand('Add'),
    CardRemoved = toHand('Remove'),
    HandChanged = toHand('Renew'),
    EnergyChanged = toHand('ShowEnergy'),
    CardRefused = Placing.OnRefused,
    ConnectionChanged = putCardsBack,
  })
end

function OnDestroy(node)
  Notices.Forget(node)
  if node == panel then
    panel = nil
  end
end

function IsThere()
  return panel ~= nil
end

-- The loading screen has gone. The battle may be anywhere by now: the server does not wait for this.
function Begin()
  hasBegun = true
  Parts.EveryFrame(panel, function()
    if Room.Current then
      tick()
    end
  end)

  if Battle.Result() then
    onEnded()
    return
  end

  if Room.Current.IsGuideScene then
    Guide.Prepare(panel)
  end

  if Battle.IsFighting() then
    onStarted()
    BattleMenu.OnPaused(Battle.IsPaused())
  else
    Countdown.Begin()
  end
end

-- The Back key. A card in the player's hand goes back first.
function OnBackKey()
  if not panel or not hasBegun or Battle.Result() then
    return
  end

  if SelectCardGridItem.IsSelectCard() then
    Placing.PutCardBack()
  else
    BattleMenu.Open()
  end
end
