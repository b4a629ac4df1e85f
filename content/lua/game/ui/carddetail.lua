-- One card in detail, with its toy. Spells have an icon in its place.

local CardFace = include('Game.UI.CardFace')
local Cards = include('Game.Data.Cards')
local CardStage = include('Game.UI.CardStage')
local Parts = include('Game.UI.Parts')

-- One line for each value, on instances of "City/ValueLine".
function ShowValues(lines, values)
  Parts.Repeat(lines, #values)
  for i = 0, lines.ChildCount - 1 do
    local line, value = lines:Child(i), values[i + 1]
    line.Active = value ~= nil
    if value then
      Parts.Label(line, 'Name').TextID = value.name
      Parts.Label(line, 'Amount').text = value.text
    end
  end
end

function Show(detail, id)
  local card = Cards.Get(id)
  CardFace.Show(detail, id)
  Parts.Label(detail, 'Kind').TextID = card.kind
  Parts.SetLong(detail, 'Intro', card.intro)
  ShowValues(detail:Find('Values'), card.values)
  detail:Find('Icon').Active = card.isSpell
  CardStage.Show(card.icon)
end
