-- The player's decks, counted from 0, and the one that he has chosen.

local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local LAST_DECK = 'LobbyDeck' -- among the player's preferences

function All()
  return Client.Instance.CardData.CardGroupList
end

function ChosenIndex()
  return math.min(UserPrefsData.GetInt(LAST_DECK), #All() - 1)
end

function Chosen()
  return All()[ChosenIndex()]
end

function Choose(index)
  UserPrefsData.SetInt(LAST_DECK, index)
end

-- One tab for each deck; the call gets the index of the one that is pressed.
function FillTabs(tabs, call)
  Parts.Repeat(tabs, #All())
  Parts.OnChoice(tabs, call)
  for i = 0, tabs.ChildCount - 1 do
    tabs:Child(i).Name = 'Deck' .. i + 1
    Parts.Label(tabs:Child(i), 'Text').text = Parts.Format(Texts.DeckNumber, i + 1)
  end
end

-- Marks the tab of the chosen deck, and shows its average cost.
function ShowChosen(node)
  local cards, cost = Chosen().GroupItemList, 0
  for i = 0, #cards - 1 do
    cost = cost + TableTool.GetBaseCardData(cards[i].BaseCardId).Cost
  end

  Parts.Label(node, 'Cost/Number').text = Parts.Number('%.1f', cost / #cards)
  Parts.ShowChoice(node:Find('Tabs'), ChosenIndex())
end
