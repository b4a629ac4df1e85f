-- What the battle server says. A replay speaks with the same messages.

local Battle = include('Game.Data.Battle')
local Hands = include('Game.Room.Hands')
local L = include('Game.Network.Layout')
local Message = include('Game.Network.Message')
local Notices = include('Game.Data.Notices')
local Records = include('Game.Room.Records')
local Units = include('Game.Room.Units')
local Way = include('Game.Network.Way')

local NEW, REJOINED = 0, 1 -- how the player is let in
local WON, DRAW = 1, 4     -- end statuses; the others are ways to lose
local LOST_ON_POINTS = 2   -- when the time was up
local COUNTED_DRAW = 5     -- a draw, as the statistics call it
local SETTLED = 200        -- milliseconds until the births that a player has missed are on the board
local GLANCE = 250         -- milliseconds between two looks for a key frame that is late
local SILENCE = 1.5        -- seconds by which one is late when the player is shown a sign of it
local FRAME = 0.033        -- seconds
local MANY_FRAMES = 15     -- more than the network makes a key frame late
local MOST_ENERGY = 10

local function store()
  return REC_RecordData.Instance
end

-- Calls as soon as the room is so far; never when the player has left the battle.
local function whenRoom(isSoFar, call)
  local battle = G.battle
  local function try()
    local room = Room.Current
    if not room or G.battle ~= battle then
      return false
    elseif not isSoFar(room) then
      return true
    end

    call(room)
    return false
  end

  if try() then
    LuaTimer.Add(0, 1, try)
  end
end

-- Into the room

local function onAdmission(admission)
  local room = Room.Current
  if not G.way then
    return
  elseif admission ~= NEW and admission ~= REJOINED then
    Battle.OnUnreachable()
    return
  end

  if not room then
    return -- it comes next
  end

  -- Who has had a key frame is told what he has missed. Who has not was loading, and goes on with that.
  Hands.BeginRenewal(room)
  if G.battle.lastKeyFrame then
    G.battle.isCatchingUp = true
  else
    Way.OnCaughtUp()
    room:Resume()
    room:CombatStatusInit()
  end
end

local function createDataOf(message)
  local data = RoomCreateData()
  data.RoomId = message.id
  data.StageId = message.stage
  data.LocalPlayerId = message.own
  data.FightingTime = message.seconds
  data.TurnLength = message.turn
  for _, player in ipairs(message.players) do
    local entry = PlayerCreateData()
    entry.PlayerId = player.id
    entry.TeamId = player.team
    entry.CampId = player.camp
    entry.GlobalId = player.account
    entry.DeckCardCount = player.deckCards
    entry.CountryIsoCode = player.country
    data:AddPlayer(entry)
  end

  -- Only cards of the table, and each once.
  local isAdded = {}
  for _, card in ipairs(message.cards) do
    local row = TableTool.GetBaseCardData(card.row)
    if row and row.GroupId == card.group and not isAdded[card.row] then
      isAdded[card.row] = true
      data:AddCardId(card.row, card.group)
    end
  end

  return data
end

local function onCreateRoom(message, body)
  if Room.Current or not (G.way or RecPlay.Instance.IsPlaying) then
    return
  end

  Way.OnCaughtUp()
  Room.Create(createDataOf(message))
  local room = Room.Current
  for _, player in ipairs(message.players) do
    G.battle.names[player.id] = player.name
    for _, skin in ipairs(player.skins) do
      room:GetPlayer(player.id):AddSkin(skin)
    end
  end

  SelectCardGridItem.SetLockCard(true)
  if room.IsNeedREC then
    store():RecordCreateRoomData(body) -- not before: a new room empties the store
  elseif RecPlay.Instance.IsPlaying then
    room:LoadScene()
  end
end

local function onLoadScene(room)
  room:LoadScene()
end

local function onPrepare(room)
  if room.IsLoading then
    room:PrepareCombat()
    Notices.Raise('Prepared')
  end
end

-- Seconds by which the next key frame is late.
local function delay(room)
  local interval = room.IsLockstep and room.TurnLength * FRAME or GameParam.KeyFrameInterval
  return Clock.RealNow - room.mLastRecvKeyFrameTime - interval
end

local function lookForKeyFrame()
  local room = Room.Current
  if not room or not room.IsFighting then
    return false
  end

  local isDue = not (G.battle.heldFrame or G.battle.isOver) -- none is in a pause, nor while a slow game sees the end
  if isDue then
    Room.FixedUpdate()
  end

  Way.OnSilence(isDue and delay(room) > SILENCE)
  return true
end

local function begin(room)
  if room.IsPrepare then
    room:StartCombat()
    LuaTimer.Add(GLANCE, GLANCE, lookForKeyFrame)
    SelectCardGridItem.SetLockCard(RecPlay.Instance.IsPlaying)
    Notices.Raise('Started')
  end
end

-- A game that has loaded for long begins later, and catches up.
local function onStart(room)
  onPrepare(room)
  whenRoom(function() return room.MayBegin end, begin)
end

-- Key frames

-- What the display of the connection's quality goes by, with the key frame that is awaited.
local function measureDelay(room)
  if room.IsFighting and not G.battle.heldFrame then
    room.mDelayTotal = room.mDelayTotal + math.max(0, delay(room))
    room.mDelayCount = room.mDelayCount + 1
  end

  room.mLastRecvKeyFrameTime = Clock.RealNow
  room.mCurrentDelayTime = 0
  Way.OnSilence(false)
end

-- Against the computer the room leaves out the frames in which the game stood still. For the energy they count.
local function makeUpEnergy(room, number)
  local missed = number - room.mFrameCount
  if not room.mIsContainAI or missed < MANY_FRAMES then
    return
  end

  for id = 0, room.PlayerCount - 1 do
    local player = room:GetPlayer(id)
    local gain = missed * FRAME * player.EnergyIncreaseSpeed
    player:ChangeEnergy(math.max(0, math.min(gain, MOST_ENERGY - player:GetEnergy())))
  end
end

-- The room takes its key frames out of the store, which must have one before the room hears its number.
local function onKeyFrame(room, keyFrame, body)
  store():RecordKeyFrameData(body)
  measureDelay(room)
  G.battle.lastKeyFrame = keyFrame.number
  makeUpEnergy(room, keyFrame.number)
  room.KeyFrameNoFromServer = keyFrame.number
  Battle.OnKeyFrame()
end

local function onMissedKeyFrames(room, keyFrames, body)
  if #keyFrames > 0 then
    store():RecordKeyFrameData(body)
    G.battle.lastKeyFrame = keyFrames[#keyFrames].number
    if room.IsLoading then
      room.KeyFrameNoFromServer = G.battle.lastKeyFrame -- so the loading screen stays until the room has caught up
    end
  end
end

-- A key frame is read to its last byte here, or all that follow it in the store would be misread.
local function WholeKeyFrame(body)
  local keyFrame = Records.KeyFrame(body)
  return not body.IsHaveData and keyFrame or nil
end

-- Coming back

local function keepOnly(room, armies)
  for _, army in ipairs(armies) do
    local player = room:GetPlayer(army.player)
    if player then
      for _, facts in ipairs(army.units) do
        player:SaveExistNpc(facts.unit)
      end

      player:RemoveDeadNpc()
    end
  end
end

local function correct(room, armies)
  for _, army in ipairs(armies) do
    for _, facts in ipairs(army.units) do
      Units.Correct(room, army.player, facts)
      Units.ReportAnew(room, army.player, facts.unit)
    end
  end
end

local function onState(room, state)
  local battle = G.battle
  battle.isCatchingUp = false
  battle.lastKeyFrame = state.frame
  Hands.EndRenewal(room)
  room:SetFightElapsed(state.seconds)
  room:CheckRoomStatus(state.status, state.frame)
  room:UpdateRoomStateFormServer(state.frame)
  keepOnly(room, state.armies)
  room:Resume() -- frame 0 would not do that
  room.KeyFrameNoFromServer = state.frame
  Way.OnCaughtUp()
  Battle.OnBack()

  LuaTimer.Add(SETTLED, function()
    if G.battle == battle and Room.HasCombat() then
      correct(room, state.armies)
    end
  end)
end

-- The end

local function finish(room, statuses)
  Battle.HoldClock()
  Way.OnCaughtUp()
  Units.CorrectAll(room, G.battle.lastSeen) -- a replay has gone on for a step or two since the last report
  room:SetCombatEndStatus(statuses.own, statuses.opponent)
  room:EndCombat()
  if not RecPlay.Instance.IsPlaying then
    local result = statuses.own == DRAW and COUNTED_DRAW or statuses.own
    CrashReporterInitialize.LogEventForBattleContent(room.StageId, room.mIsContainAI, result)
  end

  local outcomes = { [WON] = Battle.WON, [DRAW] = Battle.DRAW }
  local hasTimeDecided = statuses.own == LOST_ON_POINTS or statuses.opponent == LOST_ON_POINTS
  Battle.OnEnd(outcomes[statuses.own] or Battle.LOST, hasTimeDecided)
end

-- A state may have told the room before that the battle is over, but only this brings the result.
local function onEnd(statuses, body)
  local room = Room.Current
  if not room or G.battle.isOver then
    return
  elseif room:GetStatus() == RoomStatus.Invalid then
    -- It never came to a stage, where there would be a result to see. So the player still waits in the city.
    Room.DestoryRoom()
    Battle.OnUnreachable()
    return
  end

  G.battle.isOver = true
  if room.IsNeedREC then
    store():RecordCombatEndData(body)
  end

  SelectCardGridItem.SetLockCard(true)
  whenRoom(
    function() return room.MayEnd end, -- another game may fight the same battle, and both end it on the same step
    function() finish(room, statuses) end)
end

-- The rest of the replay comes in parts, which are read when it is played.
local function recordWith(method)
  return function(_, body)
    if Room.Current and Room.Current.IsNeedREC then
      store()[method](store(), body)
    end
  end
end

local function onReplayEnd(key)
  if Room.Current and Room.Current.IsNeedREC then
    if store():SaveCurRecord(key) then
      store():NotifyDownSelfSportRec()
    else
      Battle.OnReplayLost()
    end
  end
end

local From, To, Handler = MsgRoomToClient, MsgClientToRoom, Message.Handler

-- For a battle that has not ended. What was under way when the player left finds none.
local function InRoom(name, layout, handle)
  return Handler(name, layout, function(message, body)
    local room = Room.Current
    if room and not room.IsEnd then
      handle(room, message, body)
    end
  end)
end

Handlers = {
  [From.IdEnterRoomResult] = Handler('EnterRoomResult', L.U8, onAdmission),
  [From.IdCreateRoom] = Handler('CreateRoom', Records.CreateRoom, onCreateRoom),
  [From.IdLoadScene] = InRoom('LoadScene', nil, onLoadScene),
  [From.IdPrepareCombat] = InRoom('PrepareCombat', nil, onPrepare),
  [From.IdStartCombat] = InRoom('StartCombat', nil, onStart),
  [From.IdEndCombat] = Handler('EndCombat', Records.EndCombat, onEnd),

  [From.IdKeyFrameData] = InRoom('KeyFrameData', WholeKeyFrame, onKeyFrame),
  [From.IdKeyFrameCumulateData] = InRoom('KeyFrameCumulateData', L.Rest(Records.KeyFrame), onMissedKeyFrames),
  [From.IdNotifySyncServerData] = InRoom('NotifySyncServerData', Records.State, onState),
  [From.IdSetUnitTarget] = InRoom('SetUnitTarget', Records.Target, Units.Aim),
  [From.IdSyncBuffStatus] = InRoom('SyncBuffStatus', Records.Statuses, Units.AddStatuses),

  [From.IdAddHandCard] = InRoom('AddHandCard', Records.HandCard, Hands.Add),
  [From.IdPlayHandCard] = InRoom('PlayHandCard', Records.CardAnswer, Hands.Remove),
  [From.IdUnLockCard] = InRoom('UnLockCard', Records.CardAnswer, Hands.Refuse),
  [From.IdUpdateEnergyData] = InRoom('UpdateEnergyData', Records.Energy, Hands.SetEnergy),

  [From.IdReplayHeaderData] = Handler('ReplayHeaderData', Records.ReplayHeader, recordWith('RecordReplayHeaderData')),
  [From.IdReplayBattleData] = Handler('ReplayBattleData', nil, recordWith('RecordUpdateUnitData')),
  [From.IdReplayOpponentData] = Handler('ReplayOpponentData', nil, recordWith('RecordOpponentData')),
  [From.IdReplayEndData] = Handler('ReplayEndData', L.TEXT, function(key)
    -- It empties the store, from which the room takes its last key frames.
    whenRoom(function(room) return room.IsEnd end, function() onReplayEnd(key) end)
  end),
}

RequestNames = {
  [To.IdEnterRoom] = 'EnterRoom',
  [To.IdGiveUpCombat] = 'GiveUpCombat',
  [To.IdLoadCompleted] = 'LoadCompleted',
  [To.IdKillUnit] = 'KillUnit',
  [To.IdSetUnitTarget] = 'SetUnitTarget',
  [To.IdPlayHandCard] = 'PlayHandCard',
  [To.IdCallUnit] = 'CallUnit',
  [To.IdUpdateUnitInfo] = 'UpdateUnitInfo',
  [To.IdSetPauseState] = 'SetPauseState',
  [To.IdSyncBuffStatus] = 'SyncBuffStatus',
  [To.IdSyncRoomData] = 'SyncRoomData',
  [To.IdSyncUnitDamage] = 'SyncUnitDamage',
}
