using System.Net;
using System.Net.Sockets;

namespace Meridel;

/// <summary>
/// One TCP connection. Reading goes on by itself on worker threads; the owner asks for what came in, and for the state.
/// A peer that breaks the rules costs this connection and nothing else.
/// </summary>
public sealed class Connection
{
    private const int MostReceived = 10_000; // packets; reading rests until they are taken

    private static int mContextId; // of the last attempt, whichever connection made it

    private readonly Lock mSocketContextLock = new(); // guards what follows, and what the context holds
    private volatile SocketContext? mSocketContext; // none while there is neither connection nor attempt
    private TaskCompletionSource? _rest; // reading goes on when it is completed

    private readonly string mName;

    public Connection(string name)
    {
        mName = name;
        PacketManager = new PacketManager(name);
    }

    public PacketManager PacketManager { get; }

    public bool IsConnected => mSocketContext is { IsConnected: true };

    public bool IsConnecting => mSocketContext is { IsConnected: false };

    /// <summary>Drops what was before and starts an attempt. Without a network nothing changes.</summary>
    public void Connect(EndPoint endPoint)
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.NetEvent, $"Connect... name={mName}, remote={endPoint}");

        if (!ApplicationStatus.ApllicationIsLink())
            return;

        Disconnect();
        try
        {
            var socket = new Socket(endPoint.AddressFamily, SocketType.Stream, ProtocolType.Tcp);
            var context = new SocketContext(socket, Interlocked.Increment(ref mContextId));
            Replace(context);
            Task.Run(() => Connect(context, endPoint));
        }
        catch (SocketException e)
        {
            // This machine may know no IPv6.
            Log($"[NET]ConnectInternal, name={mName}, exception={e.Message}");
        }
    }

    /// <summary>What was sent before still leaves.</summary>
    public void Disconnect()
    {
        Flush();
        Replace(null);
    }

    /// <summary>Drops also what came in and was not taken.</summary>
    public void Release()
    {
        Disconnect();
        PacketManager.Clear();
    }

    /// <summary>
    /// Queues a copy of the message; it leaves with the next <see cref="Flush"/>. Dropped while there is no connection.
    /// </summary>
    public void Send(ushort msgId, ByteBuffer? rawData, ushort msgVersion, int maxSendQueue)
    {
        lock (mSocketContextLock)
        {
            if (!IsConnected)
                return;

            PacketManager.SendPacket(msgId, rawData, msgVersion, maxSendQueue);
            if (PacketManager.Waiting <= maxSendQueue)
                return;
        }

        Repo.LogError($"Connection {mName} dropped: the other side takes nothing, and more than {maxSendQueue} packets wait");
        Disconnect();
    }

    /// <summary>Sends what is queued, in as few writes as possible.</summary>
    internal void Flush()
    {
        if (mSocketContext is { IsConnected: true } context && NextBatch(context, isFirst: true) is > 0 and var length)
            _ = SendQueued(context, length);
    }

    /// <summary>
    /// Drops a connection whose own address has gone, as when a laptop changes from cable to wireless: nothing comes that
    /// way any more, and the system goes on trying for a quarter of an hour.
    /// </summary>
    internal void CheckAddress()
    {
        var changes = App.NetworkChanges;
        if (mSocketContext is not { IsConnected: true, Address: { } own } context || context.ChangesSeen == changes)
            return;

        context.ChangesSeen = changes;

        // A new address is not known at once.
        if (App.HasAddress(own))
            context.HadAddress = true;
        else if (context.HadAddress)
            Drop(context);
    }

    /// <summary>Hands over the packets that came in.</summary>
    public void GetReceivePacket(List<ByteBuffer> packets)
    {
        // A script may have taken the packets for which reading rests.
        if (PacketManager.Received == 0 && _rest is null)
            return;

        lock (mSocketContextLock)
        {
            PacketManager.GetReceivePacket(packets);
            GoOnReading();
        }
    }

    private async Task Connect(SocketContext context, EndPoint endPoint)
    {
        try
        {
            await context.Socket.ConnectAsync(endPoint);
        }
        catch (Exception e)
        {
            Log($"[NET]ConnectComplete, name={mName}, context={context.Id}, result={Reason(e)}");
            Drop(context);
            return;
        }

        await Receive(context);
    }

    private async Task Receive(SocketContext context)
    {
        try
        {
            context.SetOptions();
            context.Address = (context.Socket.LocalEndPoint as IPEndPoint)?.Address;
            context.IsConnected = true;
            int count;
            do
            {
                if (_rest is { } rest)
                    await rest.Task;

                await context.Socket.ReceiveAsync(Memory<byte>.Empty); // until there is something, or the end
            }
            while (Take(context, out count));

            Log($"ReceiveComplete, name={mName}, context={context.Id}, result={SocketError.Success}, bytes={count}");
        }
        catch (Exception e)
        {
            Log($"ReceiveComplete, name={mName}, context={context.Id}, result={Reason(e)}, bytes=0");
        }

        Drop(context);
    }

    // Reads what came in and cuts it into packets. False ends the connection.
    private bool Take(SocketContext context, out int count)
    {
        lock (mSocketContextLock)
        {
            count = 0;
            if (context != mSocketContext)
                return false;

            count = context.Socket.Receive(context.Stream.AsSpan(context.Held), SocketFlags.None, out var result);
            if (result is not (SocketError.Success or SocketError.WouldBlock))
                throw new SocketException((int)result);

            if (count == 0)
                return result == SocketError.WouldBlock;

            var stream = context.Stream.AsSpan(0, context.Held + count);
            if (!PacketManager.ReceivePackets(ref stream))
                return false;

            stream.CopyTo(context.Stream);
            context.Held = stream.Length;
            if (PacketManager.Received >= MostReceived)
                _rest ??= new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        }

        return context.Held < PacketManager.LargestPacket;
    }

    // One write is under way at a time. What is queued meanwhile leaves with the next one.
    private async Task SendQueued(SocketContext context, int length)
    {
        try
        {
            for (; length > 0; length = NextBatch(context, isFirst: false))
            {
                for (var sent = 0; sent < length;)
                    sent += await context.Socket.SendAsync(context.Batch.AsMemory(sent, length - sent)).ConfigureAwait(false);
            }
        }
        catch (Exception e)
        {
            Log($"SendInternal, name={mName}, context={context.Id}, exception={e.Message}");
            Drop(context);
        }
    }

    private int NextBatch(SocketContext context, bool isFirst)
    {
        lock (mSocketContextLock)
        {
            if (context != mSocketContext)
                return 0;

            // The write that is under way needs the array, whatever a script has told the packet manager.
            if (isFirst && context.SendMsgLength > 0)
                return 0;

            if (!isFirst)
                PacketManager.SendPacketComplete(context.SendMsgLength);

            return context.SendMsgLength = PacketManager.GetSendPacket(context.Batch);
        }
    }

    private void Drop(SocketContext context)
    {
        lock (mSocketContextLock)
        {
            if (context == mSocketContext)
                mSocketContext = null;
        }

        context.Release();
    }

    private void Replace(SocketContext? context)
    {
        SocketContext? old;
        lock (mSocketContextLock)
        {
            old = mSocketContext;
            mSocketContext = context;
            if (context is not null)
                PacketManager.Clear();

            GoOnReading();
        }

        old?.Release();
    }

    private void GoOnReading()
    {
        _rest?.TrySetResult();
        _rest = null;
    }

    private static object Reason(Exception e) => e is SocketException socket ? socket.SocketErrorCode : e.Message;

    private static void Log(string line)
    {
        if (Repo.IsLog)
            Repo.Log(ELogType.NetEvent, line);
    }
}
