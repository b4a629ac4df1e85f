-- What a player wants to know of a card. It lies in several tables.

local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local CASTER = 1         -- the unit whose attack value all spells share
local FIXED_DAMAGE = 129 -- the effect that puts its level in place of that value
local NO_DAMAGE = 2      -- CalcType of a state
local STRIP = 6          -- EffectType of a card whose range is a width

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
  add(values, Texts.HitPoints, unit.HPmax)
  add(values, Texts.Damage, unit.AtkValue)
  add(values, Texts.HitsEvery, unit.AtkSpeed, Texts.Seconds)
  add(values, Texts.Range, unit.AtkDistance, Texts.Metres)
  add(values, Texts.Speed, unit.MoveSpeed, Texts.MetresASecond)
  add(values, Texts.StandsFor, unit.LifeCycle, Texts.Seconds)
  return { name = unit.IDName, intro = unit.IDIntro, icon = unit.NpcIcon, values = values }
end

local function spellOf(card)
  local spell = TableTool.GetSkillDataSub(card.SkillId)
  local hit = TableTool.GetSkillDataDamage(spell.IDDamage1)
  local values = {}
  if hit.IDEffect1 == FIXED_DAMAGE then
    add(values, Texts.Damage, hit.EffectLevel1)
  elseif hit.CalcType ~= NO_DAMAGE then
    add(values, Texts.Damage, TableTool.GetNpcData(CASTER).AtkValue)
  end

  add(values, card.EffectType == STRIP and Texts.Range or Texts.Radius, card.EffectRange, Texts.Metres)
  add(values, Texts.Lasts, hit.EffectTime, Texts.Seconds)
  return { name = spell.IDName, intro = spell.IDIntro, icon = spell.SkillIcon, values = values }
end

function Get(id)
  local card = TableTool.GetBaseCardData(id)
  local isSpell = card.CardType == CardType.Skill
  local facts = isSpell and spellOf(card) or unitOf(card)
  facts.isSpell = isSpell
  facts.cost = card.Cost
  facts.kind = Texts.FirstCardKind + card.CardType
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
