-- Shows a card on an instance of the template "City/Card".

local Cards = include('Game.Data.Cards')
local Parts = include('Game.UI.Parts')

function Show(node, id)
  local card = Cards.Get(id)
  node:Find('Icon'):Get('UIImage').TextureName = card.icon
  Parts.Label(node, 'Cost/Number').text = card.cost
  Parts.Label(node, 'Name').TextID = card.name
end

-- A gold frame for the chosen card, a check mark for one in the deck.
function Mark(node, isChosen, isInDeck)
  node:Find('Mark').Active = isChosen
  node:Find('InDeck').Active = isInDeck
end
