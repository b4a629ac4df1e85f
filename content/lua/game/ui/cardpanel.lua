-- The player's cards, one of them in detail, and a deck in work. A deck always has its eight cards: where one
-- comes in another goes out, by the button or by dragging. Every change is stored at once.

local CardDetail = include('Game.UI.CardDetail')
local CardDrag = include('Game.UI.CardDrag')
local CardFace = include('Game.UI.CardFace')
local CardStage = include('Game.UI.CardStage')
local Cards = include('Game.Data.Cards')
local CardFinder = include('Game.UI.CardFinder')
local Decks = include('Game.UI.Decks')
local Lobby = include('Game.Network.Lobby')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')

local panel
local owned       -- ids of the cards in the collection, as its faces show them
local chosen      -- the card in detail
local isSwapping  -- it waits for the card that goes out

local function cardData()
  return Client.Instance.CardData
end

local function deck()
  return Decks.Chosen()
end

local function isInDeck(id)
  return deck():GetCardGroupItem(id) ~= nil
end

local function showCollection()
  local faces = panel:Find('Collection/Cards')
  for i, id in ipairs(owned) do
    CardFace.Mark(faces:Child(i - 1), id == chosen, isInDeck(id))
  end

  panel:Find('Collection'):Get('UiGroup').Alpha = isSwapping and 0.4 or 1
end

local function showDeck()
  local faces, cards = panel:Find('Deck/Cards'), deck().GroupItemList
  for i = 0, #cards - 1 do
    local id = cards[i].BaseCardId
    CardFace.Show(faces:Child(i), id)
    CardFace.Mark(faces:Child(i), id == chosen, false)
  end

  Decks.ShowChosen(panel:Find('Deck'))
  panel:Find('Deck/Tabs').Active = not isSwapping
  panel:Find('Deck/Hint').Active = isSwapping
end

local function useText()
  if isInDeck(chosen) then
    return Texts.InDeck
  end

  return isSwapping and Texts.Cancel or Texts.IntoDeck
end

local function showDetail()
  CardDetail.Show(panel:Find('Detail'), chosen)
  Parts.Button(panel, 'Detail/Use').Usable = not isInDeck(chosen)
  Parts.Label(panel, 'Detail/Use/Text').TextID = useText()
end

local function choose(id)
  chosen, isSwapping = id, false
  CardFinder.Watch(panel:Find('Collection/Cards/Card' .. id))
  Refresh()
end

local function replace(out, into)
  local name = deck().CardGroupName
  cardData():DeleteBaseCardGroupItemData(name, out)
  cardData():AddCardGroupItemData(name, into, 1)
  Lobby.SaveDeck(deck())
  panel:Find('Deck/Saved').Active = false
  Parts.Sound(panel, 'Deck')
  choose(into)
end

-- A card was dropped on another. It only matters when one of them is in the deck.
local function onDrop(dragged, below)
  if isInDeck(dragged) and not isInDeck(below) then
    replace(dragged, below)
  elseif isInDeck(below) and not isInDeck(dragged) then
    replace(below, dragged)
  end
end

local function onUse()
  isSwapping = not isSwapping
  Refresh()
end

local function onSlot(id)
  if isSwapping then
    replace(id, chosen)
  else
    choose(id)
    CardFinder.Scroll()
  end
end

local function onTab(index)
  Decks.Choose(index)
  panel:Find('Deck/Saved').Active = false
  choose(chosen)
end

local function fillDeck()
  local faces, layer = panel:Find('Deck/Cards'), panel:Find('Drag')
  Parts.Repeat(faces, #deck().GroupItemList)
  for i = 0, faces.ChildCount - 1 do
    local function card() return deck().GroupItemList[i].BaseCardId end
    faces:Child(i).Name = 'Slot' .. i + 1
    Parts.OnClick(faces:Child(i), function() onSlot(card()) end)
    CardDrag.Allow(faces:Child(i), layer, card, onDrop)
  end
end

local function fillCollection()
  local faces, layer = panel:Find('Collection/Cards'), panel:Find('Drag')
  owned = Cards.Owned()
  Parts.Repeat(faces, #owned)
  for i, id in ipairs(owned) do
    local face = faces:Child(i - 1)
    CardFace.Show(face, id)
    face.Name = 'Card' .. id
    Parts.OnClick(face, function() choose(id) end)
    CardDrag.Allow(face, layer, function() return id end, onDrop)
  end
end

function Awake(node)
  panel = node
  CardStage.Open(panel:Find('Detail/Toy'):Get('Picture'))
  Parts.Press(panel, 'Back', OnClickBackButton)
  Parts.Press(panel, 'Detail/Use', onUse)
  Decks.FillTabs(panel:Find('Deck/Tabs'), onTab)
  fillDeck()
  fillCollection()
  CardFinder.Attach(panel)
  choose(deck().GroupItemList[0].BaseCardId)
end

-- The cards have their places now.
function Start()
  CardFinder.Watch(panel:Find('Collection/Cards/Card' .. chosen))
end

function OnDestroy()
  CardStage.Close()
  CardFinder.Detach()
  panel = nil
end

-- The data are new, or the player has chosen something.
function Refresh()
  if panel then
    showCollection()
    showDeck()
    showDetail()
  end
end

function OnDeckSaved(isStored)
  if not panel then
    return
  end

  panel:Find('Deck/Saved').Active = isStored
  if not isStored then
    TipsType.ShowTipsOne(Texts.DeckRefused)
  end

  Refresh()
end

function OnClickBackButton()
  if isSwapping then
    onUse()
  else
    Panels.Close()
  end
end
