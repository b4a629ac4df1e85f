-- Messages to the servers and from them. The id says to which one they go.

function Send(id, write)
  local body = ByteBuffer.CreateSmallByteBuffer()
  write(body)
  NetworkManager.Instance:SendMsg(id, body)
  ByteBuffer.DeleteByteBuffer(body)
end

-- What to do with a message: its name for the log, its layout (none when it has no body), and who gets what was read.
function Handler(name, layout, handle)
  return { name = name, layout = layout, handle = handle }
end

-- A message that is not as its layout says reaches nobody. The handler also gets the buffer, for the length of its call.
function Deliver(handler, body)
  local message = not handler.layout or body and handler.layout(body)
  if message then
    handler.handle(message, body)
  else
    local length = body and body.Length or 0
    Repo.LogError(string.format('Message %s refused: its %d bytes are not as they should be', handler.name, length))
  end
end
