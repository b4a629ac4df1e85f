-- Trouble with the connection: a small sign at first, then a question.

local Lobby = include('Game.Network.Lobby')
local Parts = include('Game.UI.Parts')
local Session = include('Game.Data.Session')

local TURN = 2 -- seconds for one turn of the wheel

local panel

local function show(part)
  panel:Find('Waiting').Active = part == 'Waiting'
  panel:Find('Question').Active = part == 'Question'
end

local function turnWheel()
  local wheel = panel:Find('Waiting/Wheel')
  local turn = Tween.Create(wheel, TURN, function(part) wheel.LocalAngles = Vector3(0, 0, -360 * part) end)
  turn.Loops = -1
  turn:Play()
end

function Awake(node)
  panel = node
  Parts.Label(panel, 'Question/Face/Title').TextID = 20004
  Parts.Label(panel, 'Question/Face/Message').TextID = 20521
  Parts.Label(panel, 'Question/Face/OK/Text').TextID = 20522
  Parts.Label(panel, 'Question/Face/Cancel/Text').TextID = 20579
  Parts.Press(panel, 'Question/Face/OK', function() Lobby.Reconnect() end)
  Parts.Press(panel, 'Question/Face/Cancel', function()
    TimeResume()
    Session.Close()
  end)
  turnWheel()
end

function DisplayNetStatus()
  show('Waiting')
end

function TimeOut()
  show('Question')
end

function TimeResume()
  show(nil)
end

-- Also called after every pause. There are no battles yet to come back to.
function ReConnectRoom() end
