-- The root of the lobby's interface.

local Panels = include('Game.UI.Panels')

function Awake(root)
  Panels.SetRoot(root)
end
