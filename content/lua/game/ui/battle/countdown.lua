-- "3", "2", "1" while the battle is prepared, and "Fight!" when the server says so.

local Battle = include('Game.Data.Battle')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local LIVE, REPLAY = 3, 2 -- seconds before the fight

local panel, running

-- Swells and fades; inside a routine, which goes on afterwards.
local function shout(text, sound)
  local node = panel:Find('Countdown')
  Parts.Label(node, 'Text').text = text
  Parts.Sound(panel, 'Sounds/' .. sound)
  node.Active = true
  coroutine.yield(Wait.Seconds(Utility.GetUITweenCurveTotalTime(node)))
  node.Active = false
end

function Attach(node)
  panel, running = node, nil
end

function Hide()
  if running then
    running:Stop()
  end

  panel:Find('Countdown').Active = false
end

function Begin()
  running = Parts.Run(panel, function()
    for number = Battle.IsReplay() and REPLAY or LIVE, 1, -1 do
      shout(number, 'Count')
    end
  end)
end

function Finish()
  Hide()
  running = Parts.Run(panel, function() shout(Language.String(Texts.Fight), 'Horn') end)
end
