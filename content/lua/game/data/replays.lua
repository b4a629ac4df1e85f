-- Battles to watch again: the player's own, the latest on the server, and those that somebody has shared.
-- A replay is { key, time, stage, outcome, name, opponent, version, isOwn, isShared }, told from the side that has recorded
-- it.

local Battle = include('Game.Data.Battle')
local Lobby = include('Game.Network.Lobby')
local Message = include('Game.Network.Message')
local Notices = include('Game.Data.Notices')
local Records = include('Game.Room.Records')

local LATEST = 'filelist_1' -- the server's list, and the folder of its replays
local ON_DEVICE = 1         -- how the request for a shared replay ends well
local GO_ON, STORED = 0, 1  -- answers to a slice
local SLICE = 16000         -- bytes
local LONGEST = 10000       -- milliseconds for the answer to one

local function store()
  return REC_RecordData.Instance
end

-- Nil when there is no header, or none of ours.
local function replayOf(key, body)
  local header = body and Records.ReplayHeader(body)
  ByteBuffer.DeleteByteBuffer(body)
  return header and {
    key = key,
    time = header.time,
    stage = header.stage,
    outcome = header.outcome,
    name = Battle.ShownName(header.names[1] or ''),
    opponent = Battle.ShownName(header.names[2] or ''),
    version = header.version,
  }
end

-- The store has them oldest first.
local function listOf(keys, isOwn)
  local replays = {}
  for i = #keys - 1, 0, -1 do
    local replay = replayOf(keys[i], store():TakeRecHeader(keys[i], not isOwn))
    if replay then
      replay.isOwn = isOwn
      table.insert(replays, replay)
    end
  end

  return replays
end

function Own()
  return listOf(store().RecordKey, true)
end

function Latest()
  return listOf(store():GetWatchBattleRecordlist(), false)
end

function Refresh()
  store():StartDownLoadReport(LATEST, function() Notices.Raise('ReplaysChanged') end)
end

function OnServer(server)
  store().BaseServerUrl = server.address
  store().IntervalTime = server.seconds
  store().MainVersion = server.mainVersion
  store().SubVersion = server.subVersion
  store().CombatFileSave = true
  store():NotifyDownloadRecord()
  store():NotifyDownSelfSportRec()
end

-- The battle would run otherwise today, perhaps to another end.
function IsOutdated(replay)
  return replay.version ~= store().MainVersion
end

-- Watching

-- Asking for a shared header turns the store to the folder of shared replays. It must not stay there: the next list of
-- the server would be written into it.
local function amongShared(key, call)
  local result = call(store():TakeShareRecHeader(key, true))
  store():SetDownLoadFolderName(LATEST)
  return result
end

local function read(layout, block)
  local message = layout(block)
  block.Postion = 0
  return message
end

-- A replay without a room that can be played, or without an end, would never give the screen back. Nobody records the
-- tutorial, which takes the screen for itself.
local function isSound()
  local room = read(Records.CreateRoom, store():ReadCreateRoomData())
  return room and room.stage ~= Battle.TUTORIAL and read(Records.EndCombat, store():ReadCombatEndData()) ~= nil
end

local function open(replay)
  if not replay.isShared then
    return RecPlay.Instance:Play(replay.key, not replay.isOwn)
  end

  return amongShared(replay.key, function() return RecPlay.Instance:Play(replay.key, true) end)
end

-- False when it cannot be played; else the scene changes in a moment.
function Play(replay)
  if Battle.IsReplay() then
    return true -- a second press
  elseif Room.Current or Battle.IsSearching() or IsOutdated(replay) or not open(replay) then
    return false
  end

  if isSound() then
    return true
  end

  Repo.LogError('Replay ' .. replay.key .. ' refused: its room or its end is not as it should be')
  RecPlay.Instance:Stop()
  return false
end

-- Tells done the replay that has this code, or nil.
function Fetch(code, done)
  if not string.match(code, '^%d+$') then
    done(nil)
    return
  end

  G.fetches = G.fetches or {}
  G.fetches[code] = done
  store().OnDownEvent = function(_, key, result)
    local asker = G.fetches[key]
    local replay = result == ON_DEVICE and amongShared(key, function(header) return replayOf(key, header) end) or nil
    G.fetches[key] = nil
    if replay then
      replay.isOwn, replay.isShared = false, true
    end

    if asker then
      asker(replay)
    end
  end
  store():StartDownShareBattleReportFile(0, code .. '.rec')
end

-- Sharing. There is one upload at a time, G.upload, and each slice waits for the answer to the one before.

local function finishUpload(code)
  local upload = G.upload
  G.upload = nil
  LuaTimer.Delete(upload.timer)
  upload.done(code)
end

local function sendSlice(upload)
  upload.timer = LuaTimer.Add(LONGEST, function() finishUpload(nil) end)
  Message.Send(Lobby.SHARE_REPLAY, function(body)
    body:WriteInt(upload.size)
    body:WriteInt(upload.offset)
    body:WriteByteBuffer(store():GetCompressFileByteBuffer(upload.key, upload.offset, SLICE))
  end)
  upload.offset = upload.offset + SLICE
end

-- Tells done the code under which others find one of the player's own replays, or nil.
function Share(replay, done)
  local isPacked = not G.upload and not IsOutdated(replay) and store():CompressFile(replay.key, false)
  local size = isPacked and store():GetCompressFileSize(replay.key) or 0
  if size == 0 then
    done(nil)
    return
  end

  G.upload = { key = replay.key, size = size, offset = 0, done = done }
  sendSlice(G.upload)
end

function OnUploadAnswer(answer)
  local upload = G.upload
  if not upload then
    return
  elseif answer.result == GO_ON and upload.offset < upload.size then
    LuaTimer.Delete(upload.timer)
    sendSlice(upload)
  else
    finishUpload(answer.result == STORED and answer.code or nil)
  end
end

function OnLobbyLost()
  if G.upload then
    finishUpload(nil)
  end
end
