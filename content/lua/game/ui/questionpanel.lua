-- A question with two answers.

local Panels = include('Game.UI.Panels')
local Parts = include('Game.UI.Parts')

local panel, onYes

local function close()
  local node = panel
  panel, onYes = nil, nil
  NewPool.UI:Release(node)
end

local function answerYes()
  local call = onYes
  close()
  call()
end

-- Texts by their ids. Nothing happens on "no"; a second question waits for nobody and is not asked.
function Ask(text, yes, no, call)
  if onYes then
    return
  end

  onYes = call
  Panels.Build('City/QuestionPanel', function(node)
    panel = node
    Parts.SetLong(panel, 'Face/Message', text)
    Parts.Label(panel, 'Face/Yes/Text').TextID = yes
    Parts.Label(panel, 'Face/No/Text').TextID = no
    Parts.Press(panel, 'Face/Yes', answerYes)
    Parts.Press(panel, 'Face/No', close)
  end)
end

function OnClickBackButton()
  close()
end

-- The scene may end under it.
function OnDestroy(node)
  if node == panel then
    panel, onYes = nil, nil
  end
end
