-- How messages are laid out. A buffer never fails: read past its end, it gives zeros, and a message that is too short
-- would pass for a success. So nothing reads a buffer but these layouts. Each is a function that gives its value, or nil
-- when the bytes are not there; a message is read whole before anything is done with it.

local function has(body, count)
  return count >= 0 and count <= body.Length - body.Postion
end

local function fixed(size, reader)
  return function(body)
    if has(body, size) then
      return body[reader](body)
    end
  end
end

U8, U16 = fixed(1, 'ReadByte'), fixed(2, 'ReadUShort')
I16, I32, I64 = fixed(2, 'ReadShort'), fixed(4, 'ReadInt'), fixed(8, 'ReadInt64')

-- Only values that pass the test.
function Such(layout, test)
  return function(body)
    local value = layout(body)
    return value and test(value) and value or nil
  end
end

F32 = Such(fixed(4, 'ReadFloat'), function(number) return math.abs(number) < math.huge end)

-- Its bytes are counted by the number before it.
local function text(count)
  return function(body)
    local length = count(body)
    return length and has(body, length) and body:ReadString(length) or nil
  end
end

TEXT, LONG_TEXT = text(U8), text(I32)

-- A table of values, from pairs of a name and a layout. A layout also gets the values before it. Who reads a great many
-- can hand in a table of his own, which is filled.
function Record(fields)
  return function(body, _, own)
    local record = own or {}
    for i = 1, #fields, 2 do
      local value = fields[i + 1](body, record)
      if value == nil then
        return nil
      end

      record[fields[i]] = value
    end

    return record
  end
end

-- A field that is there only when the values before it pass the test; else it is false.
function If(test, layout)
  return function(body, record)
    return test(record) and layout(body)
  end
end

-- The end of a message, which older servers and replays leave out.
function Late(layout, default)
  return function(body)
    if body.IsHaveData then
      return layout(body)
    end

    return default
  end
end

-- A count, and as many items. It ends with the first that is not there, so a wrong count costs nothing.
function List(count, layout)
  return function(body)
    local length, items = count(body), {}
    for i = 1, length or 0 do
      items[i] = layout(body)
      if not items[i] then
        return nil
      end
    end

    return length and items
  end
end

-- Items up to the end of the message.
function Rest(layout)
  return function(body)
    local items = {}
    while body.IsHaveData do
      local item = layout(body)
      if not item then
        return nil
      end

      table.insert(items, item)
    end

    return items
  end
end
