-- Behind an open panel the town is a dark, blurred still picture. Drawing it live would cost more than all the rest.

local DARK, FADES = 0.4, 0.15 -- how much light is left, and seconds until then

local veil, town, still

local function take()
  local size = App.ScreenSize
  if still then
    still:Free()
  end

  still = RenderTarget(size.X, size.Y, 24)
  town.Target, town.Enabled = still, true
  veil:Find('Town'):Get('Picture').Sprite = Sprite(still, Rect(0, 0, size.X, size.Y), Vector2(0.5, 0.5))
  FunctionToLua.OpenUIBlur(true)
  Game.Instance:Run(function()
    coroutine.yield(Wait.FrameEnd)
    FunctionToLua.OpenUIBlur(false)
    town.Enabled = not still
  end)
end

local function darken()
  local picture = veil:Find('Town'):Get('Picture')
  Tween.Create(veil, FADES, function(part)
    local light = 1 - (1 - DARK) * part
    picture.Color = Color(light, light, light)
  end):Play()
end

function Awake(node)
  veil = node
  veil.Active = false
end

function OnDestroy()
  if still then
    Hide()
  end

  veil = nil
end

function Show()
  veil.Active = true
  town = Camera.Main
  take()
  darken()
  App.add_Resized(take)
end

function Hide()
  App.remove_Resized(take)
  veil.Active = false
  town.Target, town.Enabled = nil, true
  still:Free()
  still = nil
end
