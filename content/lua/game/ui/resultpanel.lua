-- How the battle ended, and what it brought. The banner moves first; then the experience runs into its bar.

local Battle = include('Game.Data.Battle')
local Notices = include('Game.Data.Notices')
local Outcomes = include('Game.UI.Outcomes')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Reward = include('Game.Data.Reward')
local Texts = include('Game.UI.Texts')

local MARBLE = 10001                 -- the item that foxes leave
local RESULT, SHOW, LEVEL_UP = 1, 1, 1 -- the banner's integer, trigger and switch
local FILLS = 1.1                    -- seconds

local panel
local marblesBefore
local hasBannerFinished, hasFilled

local function marbles()
  local bag = ItemPanelMng.Panel(ItemPanelType.ItemPanelPack)
  return bag and bag:ItemCountById(MARBLE) or 0
end

-- Level and experience as one number: 3.5 is half way from level 3 to 4.
local function progressOf(level, experience)
  local step = TableTool.GetExpData(level)
  return level + math.min(step and experience / step.Exp or 1, 0.999)
end

local function showProgress(progress)
  Parts.Label(panel, 'Face/Reward/Level/Number').text = math.floor(progress)
  panel:Find('Face/Reward/Bar'):Get('Slider').Value = progress % 1
end

local function fillBar(reward)
  local from, to = progressOf(reward.oldLevel, reward.oldExperience), progressOf(reward.level, reward.experience)
  local fill = Tween.Create(panel, FILLS, function(part) showProgress(from + (to - from) * part) end)
  fill.Ease = Ease.OutQuad
  fill:Play()
  panel:Find('Face/Banner'):Get('UIAnimator'):SetBool(reward.level > reward.oldLevel, LEVEL_UP)
end

-- The lobby's word on the reward may come before or after the banner has finished.
local function showReward()
  local reward = Reward.OfThisBattle()
  if not reward or hasFilled then
    return
  end

  panel:Find('Face/Reward').Active = true
  local gained = Parts.Label(panel, 'Face/Reward/Gained')
  if reward.gained == 0 and reward.outcome == Battle.WON then
    gained.TextID = Texts.NoOpponent -- his game has ended while the stage was loading
  else
    gained.text = Parts.Format(Texts.ExperienceGained, reward.gained)
  end

  Reward.OnShown(reward)
  showProgress(progressOf(reward.oldLevel, reward.oldExperience))
  if hasBannerFinished then
    hasFilled = true
    fillBar(reward)
  end
end

local function showMarbles()
  local found = marbles() - marblesBefore
  panel:Find('Face/Marbles').Active = found > 0
  Parts.Label(panel, 'Face/Marbles/Text').text = Parts.Format(Texts.MarblesFound, found)
end

local function showLostReplay()
  panel:Find('Face/Notes/ReplayLost').Active = Battle.IsReplayLost()
end

local function showNames()
  local own = Room.Current.LocalPlayerId
  Parts.Label(panel, 'Face/Players/Name').text = Battle.Name(own)
  Parts.Label(panel, 'Face/Players/Opponent').text = Battle.Name(1 - own)
end

local function raiseBanner(outcome)
  local banner, look = panel:Find('Face/Banner'), Outcomes.Look(outcome)
  Parts.Tint(banner, 'Cloth', look.color)
  Parts.Label(banner, 'Cloth/Text').TextID = look.text

  local events = banner:Get('UIAnimatorEvent')
  events.m_OnStart = function() Parts.Sound(panel, 'Sounds/' .. look.sound) end
  events.m_OnFinish = function()
    hasBannerFinished = true
    showReward()
  end

  banner:Get('UIAnimator'):SetInteger(outcome, RESULT)
  banner:Get('UIAnimator'):SetTrigger(SHOW)
end

-- A battle begins.
function Attach()
  marblesBefore = marbles()
end

function Open()
  if panel or not Room.Current then
    return
  end

  Panels.Build('Battle/ResultPanel', function(node)
    panel, hasBannerFinished, hasFilled = node, false, false
    Parts.Press(panel, 'Face/Back', OnClickBackButton)
    Notices.Listen(panel, { Rewarded = showReward, ReplayLost = showLostReplay })
    showNames()
    panel:Find('Face/Notes/TimeUp').Active = Battle.Result().hasTimeDecided
    showMarbles()
    showLostReplay()
    showReward()
    raiseBanner(Battle.Result().outcome)
    FunctionToLua.OpenUIBlur(CameraEffectSwitch.PaintsOver)
  end)
end

function OnDestroy(node)
  Notices.Forget(node)
  panel = nil
end

function OnClickBackButton()
  Battle.Leave()
end
