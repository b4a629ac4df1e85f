-- Messages to the servers. The id says to which one they go.

function Send(id, write)
  local body = ByteBuffer.CreateSmallByteBuffer()
  write(body)
  NetworkManager.Instance:SendMsg(id, body)
  ByteBuffer.DeleteByteBuffer(body)
end
