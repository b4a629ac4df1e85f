/*
 * Takes the packets a session has received, reads past each header and hands id, body and version
 * to the script function OnReceiveMessage. Lobby ids pass through OnLobbyAnswer first, which
 * settles or resends waiting requests.
 */
namespace Meridel;

public sealed partial class NetworkManager
{
    /// <summary>Hands a message to the scripts, which copy what they keep. Replays bring theirs here, too.</summary>
    public void OnReceiveMessage(int msgId, ByteBuffer? data, int msgVersion)
    {
        if (mScript?.getFunction("OnReceiveMessage") is not { } function)
            return;

        try
        {
            var call = new ScriptCall(function).With(msgId).With(data).With(msgVersion);
            call.Run();
            call.End();
        }
        catch (Exception e)
        {
            Repo.LogException($"Message {msgId} failed: {ScriptErrors.Describe(e)}");
        }
    }

    private void ProcessPacket(ConnectionContex session)
    {
        // The list stays filled until its last packet is handled, so a count above zero marks a
        // pass in progress. A nested pass would change the list under the foreach.
        var packets = session.mPackets;
        if (packets.Count > 0)
            return; // a script updates from within a message

        session.mConnection.GetReceivePacket(packets);
        foreach (var packet in packets)
        {
            try
            {
                PacketManager.SkipPacketHeader(packet, out var id, out var version);
                LogReceived(session, id);
                if (session == mLobbySession)
                    OnLobbyAnswer(id);

                OnReceiveMessage(id, packet, version);
            }
            catch (Exception e)
            {
                Repo.LogException(e);
            }
            finally
            {
                // Runs after a failed message too, so scripts must not hold on to the buffer.
                ByteBuffer.DeleteByteBuffer(packet);
            }
        }

        packets.Clear();
    }
}
