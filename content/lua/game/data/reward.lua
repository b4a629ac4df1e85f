-- What the lobby says of the last battle: how it has ended, and what it has brought the player. It comes by another
-- connection than the battle's own end, so it may be the first, or late. The result shows it. Who did not see the result
-- reads it in the city. The lobby repeats it until it hears that he has seen it.
--
-- G.reward is { room, outcome, gained, level, experience, oldLevel, oldExperience, isSeen }. It stays until the next battle
-- has its own, or the player signs out.

local Battle = include('Game.Data.Battle')
local Lobby = include('Game.Network.Lobby')
local Message = include('Game.Network.Message')
local Notices = include('Game.Data.Notices')
local Outcomes = include('Game.UI.Outcomes')
local Parts = include('Game.UI.Parts')
local Texts = include('Game.UI.Texts')
local TipsType = include('Game.UI.TipsType')

local GLANCE = 100    -- milliseconds between two looks at a city that loads
local PATIENCE = 2000 -- milliseconds until a lobby that says nothing is asked again

-- Nil while the lobby has said nothing of that battle.
function Of(room)
  local reward = G.reward
  return reward and reward.room == room and reward or nil
end

-- The one that the player is in, or on his way to.
function OfThisBattle()
  return G.way and Of(G.way.room)
end

local function answer(reward)
  reward.isSeen = true
  Message.Send(Lobby.STAGE_END_SEEN, function(body) body:WriteInt64(reward.room) end)
end

-- On the result

-- The connection to the lobby may have been lost with the whole network, or be open and silent. Who comes anew is told
-- again.
function Await()
  local way, looks = G.way, 0
  LuaTimer.Add(0, PATIENCE, function()
    if G.way ~= way or OfThisBattle() then
      return false
    end

    looks = looks + 1
    local isSilent = looks == 2
    if not G.attempt and (G.session.isLost or isSilent) then
      Lobby.Reconnect()
    end

    return true
  end)
end

-- Not before: until then the player may end his game.
function OnShown(reward)
  if not reward.isSeen then
    answer(reward)
  end
end

-- In the city

local function wordOn(reward)
  local lines = {}
  if reward.room ~= G.leftRoom then -- else he has seen how it ended
    local outcome = Language.String(Outcomes.Look(reward.outcome).text)
    table.insert(lines, Parts.Format(Texts.LastBattle, outcome))
  end

  if reward.gained > 0 then
    table.insert(lines, Parts.Format(Texts.ExperienceGained, reward.gained))
  end

  return table.concat(lines, '\n')
end

-- Unless he sees it on the result before.
local function tellInCity(reward)
  LuaTimer.Add(GLANCE, GLANCE, function()
    local scenes = SceneManager.Instance
    local isInNextBattle = Room.Current and G.way and not OfThisBattle()
    if reward.isSeen or isInNextBattle or G.reward ~= reward then
      return false
    elseif scenes.EnterSceneType ~= SceneType.City or scenes.EnteringScene or Battle.IsSearching() or TipsType.IsShown() then
      return true
    end

    local word = wordOn(reward)
    if word ~= '' then
      TipsType.ShowTipsOne(word)
    end

    answer(reward)
    return false
  end)
end

-- The lobby speaks

-- Else his game has been started anew, and the player's data will say it.
local function addToPlayer(reward)
  local client = Client.Instance
  if client.IsInited then
    reward.oldLevel, reward.oldExperience = client.Level, client.Exp
    CrashReporterInitialize.LogEventForLevelUp(client.Level, reward.level)
    client.Level, client.Exp = reward.level, reward.experience
  end
end

function OnTold(reward)
  local known = Of(reward.room)
  if known then
    if known.isSeen then
      answer(known) -- the last answer got lost
    end

    return
  end

  addToPlayer(reward)
  reward.room = reward.room or G.way and G.way.room -- an older server does not say it
  if reward.room then
    G.reward = reward
    Notices.Raise('Rewarded')
    tellInCity(reward)
  end
end
