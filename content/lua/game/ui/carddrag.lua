-- Cards can be dragged onto each other. Meanwhile a copy of the card follows the pointer.

local copy, source, held -- the copy, the face that it was taken from, and its card

local function follow(_, pointer)
  local _, place = copy.Parent:Get('UiRect'):ToPlane(pointer.Position, pointer.Camera)
  copy.Position = place
end

-- cardOf tells which card the face shows; onDrop gets the dragged card and the one below it.
function Allow(face, layer, cardOf, onDrop)
  local trigger = UIEventTriggerT.Get(face)

  trigger.onBeginDrag = function(_, pointer)
    source, held = face, cardOf()
    copy = face:Clone(layer)
    follow(_, pointer)
  end

  trigger.onDrag = follow

  -- Anything can be dropped here, and a drag whose panel has closed never ends.
  trigger.onDrop = function(_, pointer)
    if pointer.Dragged == source then
      onDrop(held, cardOf())
    end
  end

  trigger.onEndDrag = function()
    copy:Destroy()
    copy, source, held = nil, nil, nil
  end
end
