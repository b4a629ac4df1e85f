-- Runs while the lobby loads, which waits until the panels are there. So they open at once later.

local PANELS = { 'City/CardPanel', 'City/CardStage', 'City/OptionsPanel', 'City/QuestionPanel' }

local function isThere(panel)
  return NewPool.UI:IsPreLoadComplete(panel) or NewPool.UI:HasPreLoadFailed(panel)
end

local function look()
  for _, panel in ipairs(PANELS) do
    if not isThere(panel) then
      return true -- look again
    end
  end

  UIPrefabLoad.loadComplete = true
  return false
end

function StartLoad()
  for _, panel in ipairs(PANELS) do
    NewPool.UI:BuildPreLoadObj(panel, true, true, nil)
  end

  LuaTimer.Add(1, 1, look)
end
