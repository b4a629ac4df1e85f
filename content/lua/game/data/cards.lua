-- What a player wants to know of a card. It lies in several tables.

local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local CASTER = 1         -- the unit whose attack value all spells share
local GUARD_TOWER = 201  -- it and the bases are the only ones that spells hurt less
local FIXED_DAMAGE = 129 -- the effect that puts its level in place of that value
local FREEZE = 3         -- the effect that outlasts its state
local THAW = 0.8         -- seconds by which it does
local NO_DAMAGE = 2      -- CalcType of a state
local STRIP = 6          -- EffectType of a card whose range is a width

-- Adds a line to the values: what it is, and how much. Zero is not worth a line.
local function add(values, name, amount, unit)
  if amount > 0 then
    local text = Parts.Number('%.4g', math.floor(amount * 10 + 0.5) / 10)
    table.insert(values, { name = name, text = unit and Parts.Format(unit, text) or text })
  end
end

local function unitOf(card)
  local unit = TableTool.GetNpcData(card.NpcId)
  local values = {}
  add(values, Texts.HitPoints, unit.HPmax)
  if unit.UnitNumber > 1 then
    values[1].text = unit.UnitNumber .. ' × ' .. values[1].text
  end

  add(values, Texts.Damage, unit.AtkValue)
  add(values, Texts.HitsEvery, unit.AtkSpeed, Texts.Seconds)
  add(values, Texts.Range, unit.AtkDistance, Texts.Metres)
  add(values, Texts.Speed, unit.MoveSpeed, Texts.MetresASecond)
  add(values, Texts.StandsFor, unit.LifeCycle, Texts.Seconds)
  return { name = unit.IDName, intro = unit.IDIntro, icon = unit.NpcIcon, values = values }
end

local function damageOf(hit)
  if hit.IDEffect1 == FIXED_DAMAGE then
    return hit.EffectLevel1
  end

  return hit.CalcType == NO_DAMAGE and 0 or TableTool.GetNpcData(CASTER).AtkValue
end

-- The share of a spell's damage that the towers of the stage take.
local function towerShare()
  local tower = TableTool.GetNpcData(GUARD_TOWER)
  return 1 + EffectCalc.CalcEffectValue(tower.InitEffect1, tower.InitEffectLevel1)
end

-- Seconds. A spell that is over at once leaves its state, if any.
local function lasting(shot, hit)
  local state = hit.IDEffect1 == FREEZE and hit.EffectTime + THAW or hit.EffectTime
  return shot.Duration < 1 and state or math.max(shot.Duration, state)
end

local function spellOf(card)
  local spell = TableTool.GetSkillDataSub(card.SkillId)
  local hit = TableTool.GetSkillDataDamage(spell.IDDamage1)
  local shot = ResourceLoadManager.Instance:GetBullet(spell.BulletName1)
  local damage, values = damageOf(hit), {}
  add(values, Texts.Damage, damage)
  add(values, Texts.DamageToTowers, damage * towerShare())
  if damage > 0 and shot.RepetitiousHit then
    add(values, Texts.HitsEvery, shot.AttackFrameGap, Texts.Seconds)
  end

  add(values, card.EffectType == STRIP and Texts.Width or Texts.Radius, card.EffectRange, Texts.Metres)
  add(values, Texts.Lasts, lasting(shot, hit), Texts.Seconds)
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
