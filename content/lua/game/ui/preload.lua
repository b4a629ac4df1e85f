-- A loading scene waits until the templates of its panels are there. So they open at once later.

local function isThere(template)
  return NewPool.UI:IsPreLoadComplete(template) or NewPool.UI:HasPreLoadFailed(template)
end

local function areThere(templates)
  for _, template in ipairs(templates) do
    if not isThere(template) then
      return false
    end
  end

  return true
end

function Begin(templates)
  for _, template in ipairs(templates) do
    NewPool.UI:BuildPreLoadObj(template, true, true, nil)
  end

  LuaTimer.Add(1, 1, function()
    UIPrefabLoad.loadComplete = areThere(templates)
    return not UIPrefabLoad.loadComplete
  end)
end
