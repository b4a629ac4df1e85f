-- Runs while the lobby loads. Its panels arrive on the side, so that they open at once later.

local PANELS = { 'City/CardPanel', 'City/OptionsPanel', 'City/QuestionPanel' }

function StartLoad()
  for _, panel in ipairs(PANELS) do
    NewPool.UI:BuildPreLoadObj(panel, true, true, nil)
  end

  UIPrefabLoad.loadComplete = true
end
