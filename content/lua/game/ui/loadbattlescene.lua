-- The beginning and the end of a battle's load. Both also come for a load that is called off.

local Tools = include('Game.Debug.Tools')
local UIBattleScene = include('Game.UI.UIBattleScene')

-- Of each template. A crowd needs its hits, arrows and bars in waves; what is not kept between two is built again.
local SPARES = 500

local isTimed

local function keepSpares()
  for _, pool in ipairs({ NewPool.Particle, NewPool.Bullet, NewPool.Npc, NewPool.HUD }) do
    pool.Capacity = SPARES
  end
end

-- The spares first: a game that is started anew fights the missed part while it loads, and must build as the other does.
function OnLoadStart()
  keepSpares()
  isTimed = DebugOption.useHotKey
  if isTimed then
    ScriptExecuteTime.Instance:Start()
  end
end

function OnLoadFinish()
  if isTimed then
    ScriptExecuteTime.Instance:Stop()
  end

  if not Room.Current or not UIBattleScene.IsThere() then
    return
  end

  if DebugOption.useHotKey then
    Tools.SwitchOn()
  end

  UIBattleScene.Begin()
end
