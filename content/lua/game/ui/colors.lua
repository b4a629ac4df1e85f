-- The colours that scripts put on the interface; the same as in the templates.

local function hex(rgb)
  return Color(math.floor(rgb / 0x10000) / 255, math.floor(rgb / 0x100) % 0x100 / 255, rgb % 0x100 / 255)
end

Cream, Ink, Stone = hex(0xf3e6c8), hex(0x2b211c), hex(0x5f666e)
Own, Enemy = hex(0x3f7fd6), hex(0xd2483f)
Warning = hex(0xffb070)
Energy, GrowingEnergy = hex(0x5ea2f5), hex(0x34588a)

function OfPlayer(playerId)
  return playerId == Room.Current.LocalPlayerId and Own or Enemy
end
