-- Hears of every message that is sent. Nothing waits for any.

function AddSendMessageID(id) end
