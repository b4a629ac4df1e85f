-- The dark veil between the town and an open panel.

local veil

function Awake(node)
  veil = node
  veil.Active = false
end

function OnDestroy()
  veil = nil
end

function Show(shown)
  if veil then
    veil.Active = shown
  end
end
