-- Asks before the game ends. The panel stays with its scene and is only switched on and off.

local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

function Awake(panel)
  Parts.Press(panel, 'Face/Yes', function() AndroidEvent.Instance:OnQuitGame() end)
  Parts.Press(panel, 'Face/No', OnClickBackButton)
end

-- The language may have changed since the last time.
function OnEnable(panel)
  Parts.SetLong(panel, 'Face/Message', Texts.AskQuit)
end

function OnClickBackButton()
  AndroidEvent.Instance:ShowQuitGamePanel()
end
