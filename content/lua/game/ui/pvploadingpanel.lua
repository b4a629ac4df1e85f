-- Waiting for a battle. It ends with the lobby's scene, or when no battle comes of it.

local Battle = include('Game.Data.Battle')
local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')

local panel

-- Only a battle of two players has somebody to wait for.
function Open(opponent)
  if panel then
    return
  end

  Panels.Build('PvpLoadingPanel', function(node)
    node:Find('Face/Message').Active = opponent == Battle.PLAYER
    if opponent ~= Battle.PLAYER then
      Parts.Label(node, 'Face/Title').TextID = Texts.OffToTheMeadow
    end
  end)
end

function ShowOtherVersion()
  if panel then
    Parts.Label(panel, 'Face/Message').TextID = Texts.OtherVersion
  end
end

function Close()
  local node = panel
  panel = nil
  NewPool.UI:Release(node)
end

function Awake(node)
  panel = node
  Parts.Press(panel, 'Face/Cancel', OnClickBackButton)
end

function OnDestroy(node)
  if node == panel then
    panel = nil
  end
end

function OnClickBackButton()
  Battle.Cancel()
end
