-- The battle as panels see it: they ask for things here, read how it stands, and hear of the rest by notices.
-- G.search is there from the player's wish until he has a room. G.battle has what the room itself does not know, and
-- begins anew with every room. G.leftRoom is the battle that this game has left last.

local Lobby = include('Game.Network.Lobby')
local Message = include('Game.Network.Message')
local Notices = include('Game.Data.Notices')
local Parts = include('Game.UI.Parts')
local Reward = include('Game.Data.Reward')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')
local Way = include('Game.Network.Way')

COMPUTER, PLAYER = StageType.PastimePVE, StageType.PastimePVP -- opponents
WON, LOST, DRAW = 1, 2, 3                                     -- outcomes

TUTORIAL = 1 -- its stage

local FRAME = 0.033         -- seconds
local KEY_FRAME_PERIOD = 30 -- frames
local GLANCE = 100          -- milliseconds between two looks at a city that loads
local ANSWER = 1000         -- milliseconds in which a lobby that is there says what it knows

-- Why the lobby says that there will be no battle.
local LEFT_QUEUE = 0
local REFUSALS = { 'NoSuchStage', 'DeckNotValid', 'NoOpponent' }

-- How it stands

function IsSearching()
  return G.search ~= nil
end

function IsReplay()
  return RecPlay.Instance.IsPlaying or RecPlay.Instance.EnabelPlay
end

function IsFighting()
  return Room.HasCombat()
end

function IsPaused()
  return Room.Current ~= nil and G.battle.isPaused == true
end

-- Nobody can make another player wait, and a pause would lock the tutorial's hand.
function CanPause()
  return IsFighting() and (IsReplay() or Room.Current.mIsContainAI and not Room.Current.IsGuideScene)
end

-- Nil until the end; then { outcome, hasTimeDecided }.
function Result()
  return Room.Current and G.battle.result
end

-- The room counts frames in a pause, too, and while the server is silent.
local function frameNow(room)
  if IsReplay() then
    return room.mFrameCount
  end

  return math.min(room.mFrameCount, (G.battle.lastKeyFrame or math.huge) + KEY_FRAME_PERIOD)
end

function SecondsLeft()
  local room = Room.Current
  if not room then
    return 0
  end

  local frame = G.battle.heldFrame
  if not frame then
    frame = IsFighting() and frameNow(room) or 0
  end

  -- The server ends the battle by its own clock, which is a moment ahead.
  local left = room.FightingTime - frame * FRAME
  if Result() and left < 1 then
    return 0
  end

  return math.max(0, left)
end

-- A guest has a number in the place of a name.
function PlayerName(name)
  local number = string.match(name, '^Player (%d+)$')
  return number and Parts.Format(Texts.PlayerNumber, number) or name
end

-- The computer has no name of its own.
function ShownName(name)
  return name ~= '' and PlayerName(name) or Language.String(Texts.Computer)
end

function Name(playerId)
  return ShownName(G.battle.names[playerId] or '')
end

-- The id of the unit that has made this one, or nil.
function Creator(playerId, unitId)
  return G.battle.creators[playerId][unitId]
end

-- The row of the card that comes into a player's hand for the next one that he plays. Nil when nobody has said so.
function NextCard(playerId)
  return TableTool.GetBaseCardData(G.battle.next[playerId] or 0)
end

-- The way into a battle

local function endSearch(tip)
  G.search = nil
  Way.Close()
  Notices.Raise('SearchEnded')
  if tip then
    TipsType.ShowTipsOne(tip)
  end
end

local function beginSearch(opponent, skins)
  if IsSearching() or Room.Current or IsReplay() then
    return false
  elseif not NetworkManager.Instance:IsLobbyServerConnected() then
    TipsType.ShowTipsOne(Texts.NoBattle)
    return false
  end

  G.search = { skins = skins or {} }
  Notices.Raise('Searching', opponent)
  return true
end

function Fight(opponent, deck, skins)
  if beginSearch(opponent, skins) then
    Room.EnterRoomByType(opponent, deck)
  end
end

function Learn(deck, skins)
  if beginSearch(nil, skins) then
    Room.EnterRoom(TUTORIAL, StageType.Story, deck)
  end
end

-- Once the way to the battle is known it may be too late, and the lobby decides.
function Cancel()
  if not IsSearching() then
    return
  end

  Room.CancelEnterRoom()
  if not G.way then
    endSearch()
  end
end

function OnFound(way)
  if IsSearching() and not G.way then
    Way.Open(way, G.search.skins)
  end
end

function OnRefused(reason)
  if not IsSearching() then
    return
  elseif reason ~= LEFT_QUEUE then
    local isCutOff = G.way and not G.way.isConnected -- then it was this game that did not come
    endSearch(Texts[not isCutOff and REFUSALS[reason] or 'NoBattle'])
  elseif G.way then
    endSearch() -- without a way, Cancel has ended its search already, and this is a newer one
  end
end

-- The loading screen would hide it, and so would the next one.
local function showInCity(tip)
  LuaTimer.Add(GLANCE, GLANCE, function()
    if SceneManager.Instance.EnteringScene or TipsType.IsShown() then
      return true
    end

    TipsType.ShowTipsOne(tip)
    return false
  end)
end

-- Somebody waits too, or his battle still runs, but the two games would show two battles. The search goes on: others may come.
function OnOtherVersion()
  if IsSearching() then
    Notices.Raise('OtherVersion')
  else
    showInCity(Texts.OtherVersion)
  end
end

-- His place in the queue has gone with the connection.
function OnLobbyLost()
  if IsSearching() and not G.way then
    endSearch()
  end
end

-- The game has been started anew in the middle of a battle. The end of the city's load would destroy any room, so that
-- is waited for. A battle that this game has left, because it could not be loaded, would only fail again.
function OnStillRunning(way)
  LuaTimer.Add(0, GLANCE, function()
    local scenes = SceneManager.Instance
    if G.way or way.room == G.leftRoom or scenes.EnterSceneType ~= SceneType.City then
      return false
    elseif scenes.EnteringScene then
      return true
    end

    if IsSearching() or beginSearch(nil, {}) then
      Way.Open(way, {})
    end

    return false
  end)
end

-- In a battle

function OnRoomCreated()
  G.search = nil
  Lobby.OnAway()
  G.battle = { names = {}, creators = {}, next = {}, lastSeen = {} }
  for player = 0, Room.Current.PlayerCount - 1 do
    G.battle.creators[player] = {}
  end
end

-- The clock on screen stands until the battle goes on.
function HoldClock()
  if IsFighting() then
    G.battle.heldFrame = G.battle.heldFrame or frameNow(Room.Current)
  end
end

local function tellPause(isPaused)
  Message.Send(MsgClientToRoom.IdSetPauseState, function(body) body:WriteBoolean(isPaused) end)
end

-- Every key frame sets the room going, also one that was under way when the player paused.
function OnKeyFrame()
  if G.battle.isPaused then
    Room.Current:ChangeTimeScale(0)
  else
    G.battle.heldFrame = nil
  end
end

-- For the server a pause has ended with the connection, but not for the player.
function OnBack()
  G.battle.heldFrame = nil
  if G.battle.isGivenUp then
    Room.LeaveRoom()
  elseif G.battle.isPaused then
    HoldClock()
    tellPause(true)
    Room.Current:ChangeTimeScale(0)
  end
end

function Pause(isPaused)
  if not CanPause() or isPaused == IsPaused() then
    return
  end

  local room = Room.Current
  G.battle.isPaused = isPaused
  if IsReplay() then
    room:ChangeTimeScale(isPaused and 0 or 1)
  elseif Way.IsUp() then
    HoldClock()
    tellPause(isPaused)
    room:ResetPackfromserverTime() -- else the silence would count as a lost connection
    room:ChangeTimeScale(isPaused and 0 or 1)
  end

  Notices.Raise('Paused', isPaused)
end

function GiveUp()
  if not Room.Current or Result() or IsReplay() then
    return
  end

  if Way.IsUp() then
    Room.LeaveRoom()
  else
    G.battle.isGivenUp = true -- the server is told when it can hear it
  end
end

function Reconnect()
  Way.Renew()
end

-- The end

function OnEnd(outcome, hasTimeDecided)
  G.battle.isPaused = false
  G.battle.result = { outcome = outcome, hasTimeDecided = hasTimeDecided }
  Notices.Raise('Ended')
  if G.way then -- a replay has none, nor who has left already
    Reward.Await()
  end
end

-- There was no room for it on the disk.
function OnReplayLost()
  G.battle.isReplayLost = true
  Notices.Raise('ReplayLost')
end

function IsReplayLost()
  return G.battle.isReplayLost == true
end

function OnRoomDestroyed()
  G.leftRoom = G.way and G.way.room or G.leftRoom
  Way.Close()
end

-- Ends whatever is under way, and stays in the scene.
function Forget()
  if IsSearching() then
    endSearch()
  end

  if IsReplay() then
    RecPlay.Instance:Stop()
  elseif Room.Current then
    Room.DestoryRoom()
  end
end

-- In this order: while a replay plays, the city's request for the player's data would be lost.
function Leave()
  local scenes = SceneManager.Instance
  Forget()
  if scenes.EnteringScene and scenes.EnterSceneType == SceneType.Battle then
    -- GotoScene takes a change of mind during a load for a fault.
    NetworkManager.Instance:SendMsg(MsgClientToLobby.IdRequestClinetData)
    scenes:LoadScene(SceneType.City)
  else
    scenes:GotoScene(SceneType.City)
  end
end

-- The lobby may lead back to the battle, or tell how it has ended. The loss is news only if the lobby is there and does
-- neither, from one look to the next.
local function tellLoss(room)
  local wasQuiet = false
  LuaTimer.Add(ANSWER, ANSWER, function()
    local session = G.session
    if Reward.Of(room) or not session.isOpen or IsSearching() or Room.Current then
      return false
    end

    local isQuiet = not (session.isLost or session.wait or SceneManager.Instance.EnteringScene or TipsType.IsShown())
    if isQuiet and wasQuiet then
      TipsType.ShowTipsOne(Texts.BattleLost)
      return false
    end

    wasQuiet = isQuiet
    return true
  end)
end

-- The server does not answer, or has no such battle any more.
function OnUnreachable()
  if not Room.Current then
    endSearch(Texts.NoBattle)
    return
  end

  local room = G.way.room
  Leave()
  G.leftRoom = nil -- he may be led back
  tellLoss(room)
end
