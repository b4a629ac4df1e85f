-- What lies over a scene: one panel at a time, in place of the lobby's bars, and questions over it.
-- G.panels has the scene's root, the open panel and its name.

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
    if EngineObjectExtention.IsNull(panel) or root ~= G.panels.root then
      NewPool.UI:Release(panel)
      return
    end

    panel:SetParent(root:Find('Panels'), false)
    done(panel)
  end, nil)
end

function Open(name)
  if G.panels.name then
    return
  end

  G.panels.name = name
  Build('City/' .. name, function(panel)
    G.panels.panel = panel
    showBars(false)
    TipsType.Hide()
    UIBlurCanvas.Show()
  end)
end

function Close()
  if G.panels.panel then
    NewPool.UI:Release(G.panels.panel)
    G.panels.panel, G.panels.name = nil, nil
    showBars(true)
    UIBlurCanvas.Hide()
  end
end
