-- Trouble with the connection: a small sign at first, then a question. Without a session there is nothing to take up
-- again, and the login screen tells its troubles itself.

local Battle = include('Game.Data.Battle')
local Lobby = include('Game.Network.Lobby')
local Parts = include('Game.UI.Parts')
local Session = include('Game.Data.Session')
local Texts = include('Game.UI.Texts')

local TURN = 2 -- seconds for one turn of the wheel

local panel, turn

local function show(part)
  if not G.session.isOpen then
    part = nil
  end

  panel:Find('Waiting').Active = part == 'Waiting'
  panel:Find('Question').Active = part == 'Question'
  AndroidEvent.Instance.IsLockAndroidExit = part == 'Question' -- the key would ask the next question over this one
  if part == 'Waiting' then
    turn:Play()
  else
    turn:Pause()
  end
end

local function fitWheel()
  local wheel = panel:Find('Waiting/Wheel')
  turn = Tween.Create(wheel, TURN, function(part) wheel.LocalAngles = Vector3(0, 0, -360 * part) end)
  turn.Loops = -1
end

function Awake(node)
  panel = node
  Parts.Label(panel, 'Question/Face/Title').TextID = Texts.Notice
  Parts.Label(panel, 'Question/Face/Message').TextID = Texts.ConnectionLost
  Parts.Label(panel, 'Question/Face/OK/Text').TextID = Texts.Reconnect
  Parts.Label(panel, 'Question/Face/Cancel/Text').TextID = Texts.SignOut
  Parts.Press(panel, 'Question/Face/OK', function() Lobby.Reconnect() end)
  Parts.Press(panel, 'Question/Face/Cancel', Session.Close)
  fitWheel()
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

-- Also called after every pause, with or without a battle.
function ReConnectRoom()
  Battle.Reconnect()
end
