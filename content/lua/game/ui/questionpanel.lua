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

-- Texts by their ids. Nothing happens on "no". While one question is open, a second one is dropped.
function Ask(text, yes, no, call)
  Panels.Build('City/QuestionPanel', function(node)
    if panel then
      NewPool.UI:Release(node)
      return
    end

    panel, onYes = node, call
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

-- The scene may end under it, and at the login the Back key only switches it off.
function OnDisable(node)
  if node == panel then
    close()
  end
end
