-- What lies over a scene: one panel at a time, in place of the lobby's bars, and questions over it.
-- G.panels has the scene's root and the open panel.

local TipsType = include('Game.UI.TipsType')
local UIBlurCanvas = include('Game.UI.UIBlurCanvas')

local BARS = { 'CityPanelTop', 'CityPanelBottom' }

local function showBars(shown)
  for _, name in ipairs(BARS) do
    G.panels.root:Find(name).Active = shown
  end
end

-- The scene's own interface, with a node "Panels" for those that are opened.
function SetRoot(root)
  G.panels = { root = root }
end

-- Puts an instance of the template below the root, and hands it over.
function Build(template, done)
  local root = G.panels.root
  NewPool.UI:BuildObj(template, function(panel)
    if not panel or root ~= G.panels.root then
      NewPool.UI:Release(panel)
      return
    end

    panel:SetParent(root:Find('Panels'), false)
    done(panel)
  end, nil)
end

-- The loading lobby has fetched the templates, so the panel is there at once.
function Open(name)
  if G.panels.open then
    return
  end

  Build('City/' .. name, function(panel)
    G.panels.open = panel
    showBars(false)
    TipsType.Hide()
    UIBlurCanvas.Show()
  end)
end

function Close()
  NewPool.UI:Release(G.panels.open)
  G.panels.open = nil
  showBars(true)
  UIBlurCanvas.Hide()
end
