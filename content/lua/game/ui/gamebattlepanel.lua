-- Before a battle: the deck, the look of the base, and whom to fight.

local Battle = include('Game.Data.Battle')
local CardFace = include('Game.UI.CardFace')
local Decks = include('Game.UI.Decks')
local Guide = include('Game.Guide')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Skins = include('Game.UI.Skins')

local panel

local function chooseDeck(index)
  Decks.Choose(index)
  Decks.ShowChosen(panel:Find('Deck'))
end

local function turnTo(index)
  chooseDeck(index)
  panel:Find('Deck/Pages'):Get('ScrollView').Position = Vector2(index / math.max(1, #Decks.All() - 1), 0)
end

local function fillPages()
  local pages, decks = panel:Find('Deck/Pages/Row'), Decks.All()
  Parts.Repeat(pages, #decks)
  for i = 0, #decks - 1 do
    local page, cards = pages:Child(i), decks[i].GroupItemList
    Parts.Repeat(page, #cards)
    for place = 0, #cards - 1 do
      CardFace.Show(page:Child(place), cards[place].BaseCardId)
    end
  end

  panel:Find('Deck/Pages'):Get('ScrollPage').updateEndDragValue = chooseDeck
end

local function fight(opponent)
  Battle.Fight(opponent, Decks.Chosen().CardGroupName, Skins.Chosen())
end

function Awake(node)
  panel = node
  Decks.FillTabs(panel:Find('Deck/Tabs'), turnTo)
  fillPages()
  for _, skin in ipairs(Skins.ALL) do
    Parts.Switch(panel, skin.name, function() return Skins.IsOn(skin) end, function() Skins.Switch(skin) end)
  end

  Parts.Press(panel, 'Back', OnClickBackButton)
  Parts.Press(panel, 'Computer', function() fight(Battle.COMPUTER) end)
  Parts.Press(panel, 'Player', function() fight(Battle.PLAYER) end)
  Parts.Press(panel, 'Learn', Guide.Ask)
end

-- The pages have their sizes now.
function Start()
  turnTo(Decks.ChosenIndex())
end

function OnDestroy()
  panel = nil
end

function OnClickBackButton()
  Panels.Close()
end
