-- A player's cards and energy on an instance of the template "Battle/Hand". A card keeps its slot until it is played,
-- and the next one rises into that slot: the others never move under the pointer.

local Battle = include('Game.Data.Battle')
local CardFace = include('Game.UI.CardFace')
local Colors = include('Game.UI.Colors')
local Parts = include('Game.UI.Parts')

local MOST_ENERGY = 10
local SLOTS, SLOT_WIDTH = 4, 120
local REST, BELOW = -64, -260 -- the middle of a card, from the top of the row
local RISES = 0.22            -- seconds

local growth = Vector3(0, 1, 1) -- of the next point's pip

local Hand = {}
Hand.__index = Hand

function Hand:Add(card)
  self:Remove(card.CardId) -- after a lost connection the same card comes again
  local place = 1
  while self.slots[place] do
    place = place + 1
  end

  local node = self.model:Clone(self.node:Find('Cards'))
  local item, x = node:Get('SelectCardGridItem'), (place - (SLOTS + 1) / 2) * SLOT_WIDTH
  node.Name = 'Card' .. card.ExcelId
  item:SetData(card)
  node.Active = true
  item:EnableUseCard(self.points >= card.Cost) -- it sees to this itself once it has arrived
  CardFace.Show(node, card.ExcelId)
  Parts.Label(node, 'Cost/Number').text = card.Cost
  SpringPosition.BeginLerp(node, Vector3(x, BELOW, 0), Vector3(x, REST, 0), RISES)
  self.slots[place] = {
    id = card.CardId,
    card = card,
    cost = math.max(1, card.Cost),
    node = node,
    mark = node:Find('Mark'),
    veil = node:Find('Locked'),
    lack = node:Find('BG/Gray/Lack'):Get('Picture'),
  }
  self:ShowNext()
end

-- Small, beside the others.
function Hand:ShowNext()
  local place, row = self.node:Find('Next'), Battle.NextCard(self.player.PlayerId)
  place.Active = row ~= nil
  if row then
    local card = RoomCard()
    card.PlayerId, card.ExcelId = self.player.PlayerId, row.IDCard
    place:Find('Card'):Get('SelectCardGridItem'):SetData(card)
    CardFace.Show(place:Find('Card'), row.IDCard)
  end
end

function Hand:Remove(cardId)
  for place, slot in pairs(self.slots) do
    if slot.id == cardId then
      slot.node:Destroy()
      self.slots[place] = nil
    end
  end
end

-- Shows the hand as the player has it now.
function Hand:Renew()
  for _, slot in pairs(self.slots) do
    self:Remove(slot.id)
  end

  self:ShowEnergy(self.player:GetEnergy())
  for i = 0, self.player:GetHandCardCount() - 1 do
    self:Add(self.player:GetHandCardByIndex(i))
  end
end

function Hand:ShowEnergy(points)
  self.points = math.min(points, MOST_ENERGY)
  self.since = TsTime.time
  Parts.Label(self.node, 'Energy/Round/Number').text = self.points
  for i, pip in ipairs(self.pips) do
    pip.Active = i <= self.points + 1
    pip.LocalScale = Vector3(i <= self.points and 1 or 0, 1, 1)
    pip:Get('Picture').Color = i <= self.points and Colors.Energy or Colors.GrowingEnergy
  end
end

-- Energy comes in whole points, each a fixed time after the last change. In between the next one is shown growing.
function Hand:Tick()
  local grown = 0
  if self.points < MOST_ENERGY and Battle.IsFighting() then
    grown = math.min(1, (TsTime.time - self.since) * self.player.EnergyIncreaseSpeed)
    growth.X = grown
    self.pips[self.points + 1].LocalScale = growth
  else
    self.since = TsTime.time
  end

  local isLocked = SelectCardGridItem.isLockCard and not Battle.IsReplay()
  local selected = NpcCardManager.GetSelectCardId()
  for _, slot in pairs(self.slots) do
    slot.node.Active = not slot.card.IsUsingHandCard -- it has left the hand, unless the server refuses it
    slot.mark.Active = slot.id == selected
    slot.veil.Active = isLocked
    slot.lack.Fill = math.max(0, 1 - (self.points + grown) / slot.cost)
  end
end

-- The cards are copies of the model.
function New(node, player, model)
  local hand = setmetatable({ node = node, player = player, model = model, slots = {}, pips = {} }, Hand)
  local pips = node:Find('Energy/Pips')
  Parts.Repeat(pips, MOST_ENERGY)
  for i = 1, MOST_ENERGY do
    hand.pips[i] = pips:Child(i - 1):Find('Full')
  end

  hand:Renew()
  return hand
end
