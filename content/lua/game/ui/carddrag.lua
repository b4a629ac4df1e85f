-- Cards can be dragged onto each other. Meanwhile a copy of the card follows the pointer.

local copy, held

local function follow(_, pointer)
  local _, place = copy.Parent:Get('UiRect'):ToPlane(pointer.Position, pointer.Camera)
  copy.Position = place
end

-- cardOf tells which card the face shows; onDrop gets the dragged card and the one below it.
function Allow(face, layer, cardOf, onDrop)
  local trigger = UIEventTriggerT.Get(face)

  trigger.onBeginDrag = function(_, pointer)
    held = cardOf()
    copy = face:Clone(layer)
    follow(_, pointer)
  end

  trigger.onDrag = follow

  trigger.onDrop = function()
    if held then
      onDrop(held, cardOf())
    end
  end

  trigger.onEndDrag = function()
    copy:Destroy()
    copy, held = nil, nil
  end
end
