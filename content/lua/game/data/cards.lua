-- What a player wants to know of a card. It lies in several tables.

local Parts = include('Game.UI.Parts')

local CASTER = 1 -- the unit whose attack value all spells share

-- Adds a line to the values: what it is, and how much. Zero is not worth a line.
local function add(values, name, amount, unit)
  if amount > 0 then
    local text = string.format('%.4g', amount)
    table.insert(values, { name = name, text = unit and Parts.Format(unit, text) or text })
  end
end

local function unitOf(card)
  local unit = TableTool.GetNpcData(card.NpcId)
  local values = {}
  add(values, 20551, unit.HPmax)
  add(values, 20552, unit.AtkValue)
  add(values, 20553, unit.AtkSpeed, 20561)
  add(values, 20554, unit.AtkDistance, 20562)
  add(values, 20555, unit.MoveSpeed, 20563)
  add(values, 20556, unit.LifeCycle, 20561)
  return { name = unit.IDName, intro = unit.IDIntro, icon = unit.NpcIcon, values = values }
end

local function spellOf(card)
  local spell = TableTool.GetSkillDataSub(card.SkillId)
  local hit = TableTool.GetSkillDataDamage(spell.IDDamage1)
  local values = {}
  if hit.CalcType == 0 then
    add(values, 20552, TableTool.GetNpcData(CASTER).AtkValue)
  end

  add(values, 20557, card.EffectRange, 20562)
  add(values, 20558, hit.EffectTime, 20561)
  return { name = spell.IDName, intro = spell.IDIntro, icon = spell.SkillIcon, values = values }
end

function Get(id)
  local card = TableTool.GetBaseCardData(id)
  local isSpell = card.CardType == CardType.Skill
  local facts = isSpell and spellOf(card) or unitOf(card)
  facts.isSpell = isSpell
  facts.cost = card.Cost
  facts.kind = 20541 + card.CardType
  return facts
end

-- All that the player has, the cheapest first.
function Owned()
  local ids = {}
  for _, card in pairs(TableTool.GetAllBaseCardData()) do
    if Client.Instance.CardData:IsExistBaseCard(card.IDCard) then
      table.insert(ids, card.IDCard)
    end
  end

  return ids
end
