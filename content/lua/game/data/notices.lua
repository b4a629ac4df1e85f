-- How panels hear what happens, without anybody having to know them. G.listeners has an entry for each owner, in the
-- order in which they came. Some come and go during a notice: then a new list takes its place.

function Forget(owner)
  local others = {}
  for _, listener in ipairs(G.listeners) do
    if listener.owner == owner then
      listener.calls = {}
    else
      table.insert(others, listener)
    end
  end

  G.listeners = others
end

-- The calls are functions by the names of notices. They replace those that the owner had.
function Listen(owner, calls)
  Forget(owner)
  table.insert(G.listeners, { owner = owner, calls = calls })
end

-- A panel that fails costs an error line, and not the battle.
function Raise(name, ...)
  for _, listener in ipairs(G.listeners) do
    local call = listener.calls[name]
    if call then
      local isDone, fault = pcall(call, ...)
      if not isDone then
        Repo.LogError('Notice ' .. name .. ' failed: ' .. tostring(fault))
      end
    end
  end
end
