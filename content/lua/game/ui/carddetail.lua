-- One card in detail.

local CardFace = include('Game.UI.CardFace')
local Cards = include('Game.Data.Cards')
local Parts = include('Game.UI.Parts')

function Show(detail, id)
  local card = Cards.Get(id)
  CardFace.Show(detail:Find('Card'), id)
  Parts.Label(detail, 'Name').TextID = card.name
  Parts.Label(detail, 'Kind').TextID = card.kind
  Parts.SetLong(detail, 'Intro', card.intro)

  local lines = detail:Find('Values')
  Parts.Repeat(lines, #card.values)
  for i = 0, lines.ChildCount - 1 do
    local line, value = lines:Child(i), card.values[i + 1]
    line.Active = value ~= nil
    if value then
      Parts.Label(line, 'Name').TextID = value.name
      Parts.Label(line, 'Amount').text = value.text
    end
  end
end
