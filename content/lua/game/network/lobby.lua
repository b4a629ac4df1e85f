-- The lobby sends what the player has, and keeps his decks.

local CardPanel = include('Game.UI.CardPanel')
local CityPanelTop = include('Game.UI.CityPanelTop')
local Login = include('Game.Network.Login')
local Message = include('Game.Network.Message')
local NetWorkBroken = include('Game.UI.NetWorkBroken')
local Session = include('Game.Data.Session')

SAVE_DECK = 20014

local function cardData()
  return Client.Instance.CardData
end

-- The cards of a deck, as they follow its name.
local function readDeck(name, body)
  cardData():GetCardGroup(name).GroupItemList:Clear()
  for _ = 1, body:ReadByte() do
    cardData():AddCardGroupItemData(name, body:ReadInt(), body:ReadByte())
  end
end

local function onDataBegin()
  Client.Instance:Initialize()
end

local function onRole(body)
  Client.Instance.Name = body:ReadString()
  Client.Instance.Level = body:ReadByte()
  Client.Instance.Exp = body:ReadInt64()
end

local function onCards(body)
  for _ = 1, body:ReadUShort() do
    cardData():AddBaseCardData(body:ReadInt(), body:ReadInt(), body:ReadByte())
  end
end

local function onDecks(body)
  for _ = 1, body:ReadByte() do
    local name = body:ReadString()
    cardData():AddCardGroupData(name)
    cardData():GetCardGroup(name).CardGroupIndex = body:ReadByte()
    readDeck(name, body)
  end
end

local function onDataEnd()
  UIPrefabLoad.WaitInitClientData = false
  CityPanelTop.Refresh()
  CardPanel.Refresh()
end

local function onDeckSaved(body)
  local isStored = body:ReadByte() == 0
  readDeck(body:ReadString(), body)
  CardPanel.OnDeckSaved(isStored)
end

local function onSignedInElsewhere()
  Session.Close(20507)
end

-- Where to find the battles of others. There are none yet.
local function onReplayServer() end

Handlers = {
  [MsgLobbyToClient.IdInitClientDataBegin] = onDataBegin,
  [MsgLobbyToClient.IdInitRoleBaseData] = onRole,
  [MsgLobbyToClient.IdInitCardData] = onCards,
  [MsgLobbyToClient.IdInitCardGroupData] = onDecks,
  [MsgLobbyToClient.IdNotifyCombatDataConfig] = onReplayServer,
  [MsgLobbyToClient.IdInitClientDataEnd] = onDataEnd,
  [MsgLobbyToClient.IdChangeGroupCardResult] = onDeckSaved,
  [MsgLobbyToClient.IdForceLeaveGame] = onSignedInElsewhere,
}

RequestNames = {
  [Login.ENTER_LOBBY] = 'EnterLobby',
  [SAVE_DECK] = 'SaveDeck',
  [MsgClientToLobby.IdRequestClinetData] = 'RequestClinetData',
  [MsgClientToLobby.IdClientPing] = 'ClientPing',
}

AnswerNames = {
  [MsgLobbyToClient.IdEnterGameResult] = 'EnterGameResult',
  [MsgLobbyToClient.IdInitClientDataBegin] = 'InitClientDataBegin',
  [MsgLobbyToClient.IdInitRoleBaseData] = 'InitRoleBaseData',
  [MsgLobbyToClient.IdInitCardData] = 'InitCardData',
  [MsgLobbyToClient.IdInitCardGroupData] = 'InitCardGroupData',
  [MsgLobbyToClient.IdNotifyCombatDataConfig] = 'NotifyCombatDataConfig',
  [MsgLobbyToClient.IdInitClientDataEnd] = 'InitClientDataEnd',
  [MsgLobbyToClient.IdChangeGroupCardResult] = 'ChangeGroupCardResult',
  [MsgLobbyToClient.IdForceLeaveGame] = 'ForceLeaveGame',
}

-- Stores the deck as it stands now.
function SaveDeck(deck)
  Message.Send(SAVE_DECK, function(body)
    local cards = deck.GroupItemList
    body:WriteString(deck.CardGroupName)
    body:WriteByte(#cards)
    for i = 0, #cards - 1 do
      body:WriteInt(cards[i].BaseCardId)
      body:WriteByte(cards[i].BaseCardCount)
    end
  end)
end

local function onReconnected(result)
  if result == Login.DONE then
    NetWorkBroken.TimeResume()
    NetworkManager.Instance:SendMsg(MsgClientToLobby.IdRequestClinetData)
  elseif result == Login.UNKNOWN_ACCOUNT then
    NetWorkBroken.TimeResume()
    Session.Close()
  else
    NetWorkBroken.TimeOut()
  end
end

-- Takes the session up again. The player sees a sign of it, and is asked when it does not succeed.
function Reconnect()
  NetworkManager.Instance:DisconnectLobbyServer() -- it may be open and silent
  NetWorkBroken.DisplayNetStatus()
  Login.Begin(onReconnected)
end

function OnLost()
  if G.session.isOpen and not G.session.isLost then
    G.session.isLost = true
    Reconnect()
  end
end
