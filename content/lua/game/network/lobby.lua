-- The lobby sends what the player has, keeps his decks, and leads him to his battles. While the session is open, a lost
-- connection is taken up again.

local Battle = include('Game.Data.Battle')
local CardPanel = include('Game.UI.CardPanel')
local CityPanelTop = include('Game.UI.CityPanelTop')
local L = include('Game.Network.Layout')
local Login = include('Game.Network.Login')
local Message = include('Game.Network.Message')
local NetWorkBroken = include('Game.UI.NetWorkBroken')
local Replays = include('Game.Data.Replays')
local Reward = include('Game.Data.Reward')
local Session = include('Game.Data.Session')
local Texts = include('Game.UI.Texts')

SAVE_DECK, SHARE_REPLAY, STAGE_END_SEEN = 20014, 20060, 20062

local OTHER_VERSION = 25400

-- Milliseconds.
local LONG_ANSWER, LOST_ANSWER = 2000, 10000
local STEADY = 10000 -- a connection that does not last so long is not taken up without asking

local STORED = 0

-- The connection

-- A battle or a replay is not disturbed by the lobby's troubles: they are seen to on the way back into the city.
local function isAway()
  return Room.Current ~= nil or Battle.IsReplay()
end

local function stopWaiting()
  local wait = G.session.wait
  G.session.wait = nil
  if wait then
    LuaTimer.Delete(wait.sign)
    LuaTimer.Delete(wait.question)
  end

  return wait
end

local function tryAgain()
  if G.session.isOpen and G.session.isLost and not isAway() then
    Reconnect()
  end
end

local function onReconnected(result)
  if isAway() then
    return
  elseif result == Login.UNREACHABLE and G.session.isAskedAgain then
    LuaTimer.Add(LONG_ANSWER, tryAgain)
  elseif result == Login.DONE then
    NetWorkBroken.TimeResume()
    NetworkManager.Instance:SendMsg(MsgClientToLobby.IdRequestClinetData)
  elseif result == Login.UNKNOWN_ACCOUNT then
    NetWorkBroken.TimeResume()
    Session.Close(Texts.ConnectionLost)
  else
    NetWorkBroken.TimeOut()
  end
end

-- What waits for an answer of the lobby gets none any more.
local function lose()
  stopWaiting()
  G.session.isLost = true
  Battle.OnLobbyLost()
  Replays.OnLobbyLost()
end

-- Takes the session up again. The player sees a sign of it, and is asked when it does not succeed.
function Reconnect()
  lose()
  if not isAway() then
    NetWorkBroken.DisplayNetStatus()
  end

  -- The attempt under way may have begun in a battle, when there was no network yet.
  G.session.isAskedAgain = G.attempt ~= nil

  -- Nothing can be sent while a replay plays.
  if not G.attempt and not Battle.IsReplay() then
    NetworkManager.Instance:DisconnectLobbyServer() -- it may be open and silent
    Login.Begin(onReconnected)
  end
end

function OnLost()
  local session = G.session
  if not session.isOpen or session.isLost then
    stopWaiting()
    return
  end

  lose()
  if not session.isShaky then
    session.isShaky = true
    LuaTimer.Add(STEADY, function() session.isShaky = false end)
    Reconnect()
  elseif not isAway() then
    NetWorkBroken.TimeOut()
  end
end

-- A battle or a replay begins, and nothing of this is shown over it.
function OnAway()
  stopWaiting()
  NetWorkBroken.TimeResume()
end

-- Every way into the city asks for the player's data.
function AwaitData()
  if not G.session.isOpen or G.session.wait then
    return
  elseif G.session.isLost then
    Reconnect()
    return
  end

  local wait = {}
  G.session.wait = wait
  wait.question = LuaTimer.Add(LOST_ANSWER, NetWorkBroken.TimeOut)
  wait.sign = LuaTimer.Add(LONG_ANSWER, function()
    wait.isShown = true
    NetWorkBroken.DisplayNetStatus()
  end)
end

-- The player's data

local DeckCards = L.List(L.U8, L.Record { 'id', L.I32, 'count', L.U8 })
local Role = L.Record { 'name', L.TEXT, 'level', L.U8, 'experience', L.I64 }
local Cards = L.List(L.U16, L.Record { 'id', L.I32, 'count', L.I32, 'tech', L.U8 })
local Decks = L.List(L.U8, L.Record { 'name', L.TEXT, 'index', L.U8, 'cards', DeckCards })
local SavedDeck = L.Record { 'result', L.U8, 'name', L.TEXT, 'cards', DeckCards }

local function cardData()
  return Client.Instance.CardData
end

local function fillDeck(deck)
  cardData():GetCardGroup(deck.name).GroupItemList:Clear()
  for _, card in ipairs(deck.cards) do
    cardData():AddCardGroupItemData(deck.name, card.id, card.count)
  end
end

-- Panels may be open, so the player's data stay as they are until all parts of the new ones are there.
local parts = {}

local function onDataBegin()
  parts = {}
end

local function onRole(role)
  parts.role = role
end

local function onCards(cards)
  parts.cards = cards
end

local function onDecks(decks)
  parts.decks = #decks > 0 and decks or nil
end

local function takeData(role, cards, decks)
  local client = Client.Instance
  client:Initialize()
  client.Name, client.Level, client.Exp = role.name, role.level, role.experience
  for _, card in ipairs(cards) do
    cardData():AddBaseCardData(card.id, card.count, card.tech)
  end

  for _, deck in ipairs(decks) do
    cardData():AddCardGroupData(deck.name)
    cardData():GetCardGroup(deck.name).CardGroupIndex = deck.index
    fillDeck(deck)
  end

  client.IsInited = true
end

-- Changed decks without an answer, the latest change last: { name, cards, count }.
local function takeChange(name)
  for i, change in ipairs(G.session.changes) do
    if change.name == name then
      return table.remove(G.session.changes, i)
    end
  end

  return { name = name, count = 0 }
end

-- Some have got lost with an older connection, or are on their way: the player's new data do not know them yet.
local function repeatChanges()
  local changes = G.session.changes
  G.session.changes = {}
  for _, change in ipairs(changes) do
    local deck = cardData():GetCardGroup(change.name)
    if deck then
      fillDeck(change)
      SaveDeck(deck)
    end
  end
end

local function onDataEnd()
  -- A part has been refused: the player is asked as if nothing had come.
  if not (parts.role and parts.cards and parts.decks) then
    return
  end

  takeData(parts.role, parts.cards, parts.decks)
  parts = {}
  repeatChanges()
  local wait = stopWaiting()
  if wait and wait.isShown then
    NetWorkBroken.TimeResume()
  end

  UIPrefabLoad.WaitInitClientData = false
  CityPanelTop.Refresh()
  CardPanel.Refresh()
end

local function onDeckSaved(deck)
  if not cardData():GetCardGroup(deck.name) then
    return
  end

  -- The answer to an older change would undo the newer one. After a new connection one may come uncounted.
  local change = takeChange(deck.name)
  change.count = change.count - 1
  if change.count > 0 then
    table.insert(G.session.changes, change)
    return
  end

  fillDeck(deck)
  CardPanel.OnDeckSaved(deck.result == STORED)
end

-- Stores the deck as it stands now.
function SaveDeck(deck)
  local change = takeChange(deck.CardGroupName)
  change.count, change.cards = change.count + 1, {}
  table.insert(G.session.changes, change)
  for i = 0, #deck.GroupItemList - 1 do
    local card = deck.GroupItemList[i]
    change.cards[i + 1] = { id = card.BaseCardId, count = card.BaseCardCount }
  end

  Message.Send(SAVE_DECK, function(body)
    body:WriteString(change.name)
    body:WriteByte(#change.cards)
    for _, card in ipairs(change.cards) do
      body:WriteInt(card.id)
      body:WriteByte(card.count)
    end
  end)
end

local function onSignedInElsewhere()
  Session.Close(Texts.SignedInElsewhere)
end

-- Battles and replays. These modules may be loading yet, so their functions are looked up when a message comes.

local Way = L.Record { 'host', L.TEXT, 'port', L.I32, 'room', L.I64, 'token', L.LONG_TEXT }
local StageEnd = L.Record {
  'outcome', L.U8, 'gained', L.I32, 'level', L.U8, 'experience', L.I64, 'room', L.Late(L.I64, false),
}
local ReplayServer = L.Record { 'address', L.TEXT, 'seconds', L.I32, 'mainVersion', L.U16, 'subVersion', L.U16 }
local UploadAnswer = L.Record { 'result', L.U8, 'code', L.TEXT }

local From, Handler = MsgLobbyToClient, Message.Handler

Handlers = {
  [From.IdInitClientDataBegin] = Handler('InitClientDataBegin', nil, onDataBegin),
  [From.IdInitRoleBaseData] = Handler('InitRoleBaseData', Role, onRole),
  [From.IdInitCardData] = Handler('InitCardData', Cards, onCards),
  [From.IdInitCardGroupData] = Handler('InitCardGroupData', Decks, onDecks),
  [From.IdInitClientDataEnd] = Handler('InitClientDataEnd', nil, onDataEnd),
  [From.IdChangeGroupCardResult] = Handler('ChangeGroupCardResult', SavedDeck, onDeckSaved),
  [From.IdForceLeaveGame] = Handler('ForceLeaveGame', nil, onSignedInElsewhere),

  [From.IdEnterRoom] = Handler('EnterRoom', Way, function(way) Battle.OnFound(way) end),
  [From.IdReApplyCombat] = Handler('ReApplyCombat', Way, function(way) Battle.OnStillRunning(way) end),
  [From.IdCanelCombatApply] = Handler('CanelCombatApply', L.U8, function(reason) Battle.OnRefused(reason) end),
  [OTHER_VERSION] = Handler('OtherVersion', nil, function() Battle.OnOtherVersion() end),
  [From.IdStageEnd] = Handler('StageEnd', StageEnd, function(reward) Reward.OnTold(reward) end),
  [From.IdNotifyCombatDataConfig] = Handler('NotifyCombatDataConfig', ReplayServer, function(server) Replays.OnServer(server) end),
  [From.IdUploadCombatResult] = Handler('UploadCombatResult', UploadAnswer, function(answer) Replays.OnUploadAnswer(answer) end),
}

RequestNames = {
  [SAVE_DECK] = 'SaveDeck',
  [SHARE_REPLAY] = 'ShareReplay',
  [STAGE_END_SEEN] = 'StageEndSeen',
  [MsgClientToLobby.IdApplyCombat] = 'ApplyCombat',
  [MsgClientToLobby.IdCancelApply] = 'CancelApply',
  [MsgClientToLobby.IdRequestClinetData] = 'RequestClinetData',
  [MsgClientToLobby.IdClientPing] = 'ClientPing',
}
