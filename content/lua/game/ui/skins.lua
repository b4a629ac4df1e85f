-- What the player's base wears in a battle. Each skin has a switch of its name in "GameBattlePanel".

ALL = { { name = 'Flag', id = 809 }, { name = 'Keep', id = 810 } }

function IsOn(skin)
  return UserPrefsData.GetBool('Skin' .. skin.name)
end

function Switch(skin)
  UserPrefsData.SetBool('Skin' .. skin.name, not IsOn(skin))
end

-- The ids of those that are on.
function Chosen()
  local ids = {}
  for _, skin in ipairs(ALL) do
    if IsOn(skin) then
      table.insert(ids, skin.id)
    end
  end

  return ids
end
