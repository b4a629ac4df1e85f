-- Language, sounds, what the picture shows, credits, and the way out.

local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local QuestionPanel = include('Game.UI.QuestionPanel')
local Session = include('Game.Data.Session')
local Texts = include('Game.UI.Texts')

local ARABIC = Language.LanguageTypeCode.Arabic
local BEST = 2 -- of the qualities offered

local panel

-- Every language has its own name in its own letters. Arabic ones are put in order by labels of an Arabic game alone.
local function nameOf(language)
  local name = Language.String(Language.LanguageTypeName[language])
  if language == ARABIC and not Language.IsArabic() then
    return Language.ForceChangeArabic(name, false)
  end

  return name
end

local function showLanguages()
  local row = panel:Find('Languages')
  Parts.ShowChoice(row, Language.LanguageType)
  for language = 0, row.ChildCount - 1 do
    Parts.Label(row:Child(language), 'Text').text = nameOf(language)
  end
end

local function fillLanguages()
  local row = panel:Find('Languages')
  Parts.Repeat(row, #Language.LanguageTypeName)
  Parts.OnChoice(row, function(language)
    LanguageChangeClass.Instance:LanguageChange(language)
    showLanguages()
  end)
  showLanguages()
end

local function fillVolume(path, kind, setting)
  local slider = panel:Find(path):Get('Slider')
  slider.Value = GameSetting.Instance[setting]
  slider.Changed:Add(function(volume)
    GameSetting.Instance[setting] = volume
    GameSetting.Instance:SliderChaneVolume(kind, volume)

    -- Logo and login screen come before the player's volumes are read, and know only these switches of the machine.
    GameSetting.Instance.PauseSound = GameSetting.Instance.SoundVolume == 0
    GameSetting.Instance.PauseMusic = GameSetting.Instance.MusicVolume == 0
  end)
end

local function fillQualities()
  local row = panel:Find('Qualities')
  Parts.ShowChoice(row, math.min(GraphicsDetailsUtil.CurrentUsedQuality, BEST))
  Parts.OnChoice(row, function(quality)
    GraphicsDetailsUtil.SetupGfxQuality(quality, true)
    Parts.ShowChoice(row, quality)
  end)
end

local function fillSwitches()
  local settings = GameSetting.Instance
  Parts.Switch(panel, 'Shake', function() return not settings.PauseShakeScreen end, function()
    settings.PauseShakeScreen = not settings.PauseShakeScreen
  end)
  Parts.Switch(panel, 'Levels', function() return settings.ShowUnitLevel end, function()
    settings.ShowUnitLevel = not settings.ShowUnitLevel
  end)
end

function Awake(node)
  panel = node
  fillLanguages()
  fillVolume('Music', Session.MUSIC, 'MusicVolume')
  fillVolume('Sounds', Session.SOUNDS, 'SoundVolume')
  fillQualities()
  fillSwitches()
  Parts.Label(panel, 'Credits').text = LuaParamsBind.GetScriptTable(panel, '').credits.Text
  Parts.Press(panel, 'Back', OnClickBackButton)
  Parts.Press(panel, 'SignOut', function()
    QuestionPanel.Ask(Texts.AskSignOut, Texts.SignOut, Texts.Cancel, Session.Close)
  end)
end

function OnDestroy()
  panel = nil
end

function OnClickBackButton()
  Panels.Close()
end
