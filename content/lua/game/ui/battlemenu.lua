-- Go on, or give up. Against the computer and in a replay the battle rests meanwhile.

local Battle = include('Game.Data.Battle')
local Parts = include('Game.UI.Parts')
local Placing = include('Game.UI.Battle.Placing')
local Texts = include('Game.UI.Texts')

local menu

local function show()
  Placing.PutCardBack()
  menu.Active = true
  Parts.Label(menu, 'Face/Title').TextID = Battle.IsPaused() and Texts.Paused or Texts.BattleGoesOn

  -- A battle that goes on is watched from here, too, and needs the time that this takes.
  FunctionToLua.OpenUIBlur(Battle.IsPaused() and CameraEffectSwitch.PaintsOver)
end

function Attach(panel)
  menu = panel:Find('Menu')
  menu:Find('Face/GiveUp').Active = not Battle.IsReplay()
  menu:Find('Face/Leave').Active = Battle.IsReplay()
  Parts.Press(menu, 'Face/GoOn', OnClickBackButton)
  Parts.Press(menu, 'Face/Leave', Battle.Leave)
  Parts.Press(menu, 'Face/GiveUp', function()
    OnClickBackButton()
    Battle.GiveUp()
  end)
end

function Open()
  if Battle.CanPause() then
    Battle.Pause(true)
  end

  show()
end

-- No battle can rest before it has begun: whoever opened the menu during the countdown has it rest from now on.
function OnStarted()
  if menu.Active then
    Open()
  end
end

function Hide()
  menu.Active = false
  FunctionToLua.OpenUIBlur(false)
end

-- The battle also pauses, and goes on, without being asked here.
function OnPaused(isPaused)
  if isPaused then
    show()
  else
    Hide()
  end
end

function OnClickBackButton()
  Hide()
  if Battle.IsPaused() then
    Battle.Pause(false)
  end
end
