-- A loading scene waits until the templates of its panels are there, and the pictures. So they open at once later, and
-- whole.

local pictures = {} -- those that are still to come

local function isThere(template)
  return NewPool.UI:IsPreLoadComplete(template) or NewPool.UI:HasPreLoadFailed(template)
end

local function areThere(templates)
  for _, template in ipairs(templates) do
    if not isThere(template) then
      return false
    end
  end

  return next(pictures) == nil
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

-- After "Begin", for a texture that the panels show by its name.
function Picture(path)
  pictures[path] = true
  UISprite.GetSprite(path, path .. ResourceBundleManager.STR_RESOURCE_POSTNAME, function() pictures[path] = nil end, 1)
end
