using System.Net;
using System.Net.Sockets;
using Engine.Hosting;
using QUONNetwork;
using Services.Game;

namespace Client.Tests.Network;

public sealed class GameConnectionTests
{
    [Fact]
    public void A_message_gets_a_header_and_a_sequence_number_even_when_disconnected()
    {
        using var host = new HeadlessHost();
        using QUONNet first = new(), second = new();
        BitMemStream message = first.GetSendMsg();
        first.SendBuffer(0x0102, 7, [9, 8, 7], out int sequence);
        Assert.Equal(1, sequence);
        Assert.Equal([15, 0, 0, 0, 2, 1, 1, 0, 0, 0, 7, 0, 9, 8, 7], message.Buffer[..15]);
        second.Send(5, 1, new Order(), out sequence);
        Assert.Equal(2, sequence);

        first.SendBuffer(1, 1, new byte[10_227], out sequence);
        Assert.Throws<IndexOutOfRangeException>(() => first.SendBuffer(1, 1, new byte[10_228], out sequence));
        first.SendBuffer(1, 1, null, out sequence);
        Assert.Equal(5, sequence);
    }

    [Fact]
    public void Replies_are_dispatched_to_every_kind_of_handler_in_order()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var received = new List<string>();
        List<int> listed = [5], both = [5];
        QUONNet.s_LuaCallBack = (_, id, sequence, serverSequence, serverId, stream) =>
        {
            received.Add($"game {id} {sequence} {serverSequence} {serverId} at {stream.GetPos()}");
            Read(stream);
        };
        MsgCommonCallbackDelegate common = (id, _, _, _, stream) => received.Add($"all {id} at {stream.GetPos()}");
        net.RegisterCommonCallback(common);
        net.RegisterCommonCallback((_, _, _, _, stream) => Read(stream));
        net.RegisterCommonCallback(common);
        net.Register<Order>(5, (_, _, _, _) => received.Add("replaced"));
        net.Register<Order>(5, (id, sequence, serverId, order) => received.Add($"{id} {sequence} {serverId} {order.Name}"));
        net.Register<Order>(5, null);

        // One of the common handlers consumes the first four bytes of the body.
        byte[] body = [0, 0, 0, 0, 0x12, 5, .. "bread"u8];
        net.SendBuffer(0x10005, 3, body, out int first);
        online.Until(() => received.Count == 2);
        Assert.Equal(["all 5 at 28", $"5 {first} 3 bread"], received);

        received.Clear();
        net.Register(listed);
        net.SendBuffer(5, 3, body, out int second);
        online.Until(() => received.Count == 3);
        Assert.Equal([$"game 5 {second} 2 3 at 24", "all 5 at 28", $"5 {second} 3 bread"], received);

        received.Clear();
        net.RegisterBoth(both);
        net.SendBuffer(5, 3, body, out _);
        online.Until(() => received.Count >= 3);
        // For an id in both lists, the position is restored only to where the first call left it.
        Assert.EndsWith("at 24", received[0]);
        Assert.EndsWith("at 28", received[1]);
        Assert.Equal("all 5 at 32", received[2]);
    }

    [Fact]
    public void A_typed_handler_is_not_called_for_an_invalid_body()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var amounts = new List<int>();
        net.Register<Order>(1, (_, _, _, order) => amounts.Add(order.Amount));
        net.Register<Order>(2, (_, _, _, _) => throw new InvalidOperationException("not today"));
        net.SendBuffer(1, 0, [0xFF], out _);
        net.SendBuffer(2, 0, [], out _);
        net.Send(1, 0, new Order { Amount = 4 }, out _);
        net.SendBuffer(1, 0, null, out _);
        online.Until(() => amounts.Count == 2);
        Assert.Equal([4, 0], amounts);
        Assert.Collection(online.WarningsAndErrors.Skip(1),
            error => Assert.Equal("msgId = 1, MsgStreamCallbackDelegate : data is null", error),
            error => Assert.Matches($@"^msgId = 2, callback error = .*not today\s+.*{nameof(GameConnectionTests)}", error));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Messages_are_reassembled_from_any_fragmentation(bool byteByByte)
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var bodies = new List<int>();
        net.RegisterCommonCallback((id, _, _, _, stream) =>
        {
            byte[] body = new byte[stream.LengthR - stream.LengthS];
            stream.SerialBuffer(body, 0, body.Length);
            Assert.True(body.AsSpan().IndexOfAnyExcept((byte)id) < 0);
            bodies.Add(body.Length);
        });
        GameClient client = online.Services.Game.Clients[0];
        client.ByteByByte = byteByByte;
        int[] lengths = byteByByte ? [0, 1, 200, 11_000] : [0, 1, 200, 11_000, 3_000_000, 5];
        client.Send([.. lengths.SelectMany((length, i) => new GameMessage((ushort)(i + 1), 0, 0, [.. Enumerable.Repeat((byte)(i + 1), length)]).Write(i))]);
        online.Until(() => bodies.Count == lengths.Length);
        Assert.Equal(lengths, bodies);
    }

    [Fact]
    public void A_message_shorter_than_its_header_reads_as_zeros()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var received = new List<(int, int, ushort)>();
        net.RegisterCommonCallback((id, sequence, _, serverId, _) => received.Add((id, sequence, serverId)));
        GameClient client = online.Services.Game.Clients[0];
        client.Send(new GameMessage(0xFFFF, -1, 0xFFFF, [1, 2, 3]).Write(-1));
        client.Send([6, 0, 0, 0, 9, 0]);
        online.Until(() => received.Count == 2);
        Assert.Equal([(0xFFFF, -1, 0xFFFF), (9, 0, 0)], received);
    }

    [Fact]
    public void The_receive_thread_pauses_while_the_queue_is_full()
    {
        using var online = new Online();
        using QUONNet net = Connect(online, online.Services.Game.Port);
        // Stepping the host delivers nothing: NetManager doesn't own this connection.
        online.Until(() => online.Services.Game.Clients.Count == 1);
        int received = 0;
        net.RegisterCommonCallback((id, _, _, _, _) => Assert.Equal(received++, id));
        for (int i = 0; i < 1000; i++)
            online.Services.Game.Clients[0].Send(new GameMessage((ushort)i, 0, 0, []));
        int[] perFrame = new int[2];
        for (int i = 0; i < 2; i++)
        {
            int before = received;
            online.Until(() => net.PendingCount == ThreadReviceNet.QUEUE_SIZE - 1);
            net.UpdateConnection();
            perFrame[i] = received - before;
        }

        Assert.Equal([399, 399], perFrame);
        online.Until(() => net.UpdateConnection() && received == 1000);

        // Now both threads run concurrently at full speed.
        received = 0;
        for (int i = 0; i < 20_000; i++)
            online.Services.Game.Clients[0].Send(new GameMessage((ushort)i, 0, 0, new byte[200]));
        while (net.IsConnected && received < 20_000)
            net.UpdateConnection();
        Assert.Equal(20_000, received);
    }

    [Fact]
    public void Each_kind_of_disconnect_reports_its_state()
    {
        using var online = new Online();
        var changes = new List<string>();
        NetManager net = Connect(online, changes);
        Assert.Equal(
            ["NS_Null State_ClientClose Custom 5", "State_ClientClose State_Initialized InternalSocketInit ",
             "State_Initialized State_Connected InternalOnConnectSuccess "],
            changes);

        Ends("State_DisconRecvErr1", client => client.Close());
        Ends("State_DisconRecvErr2", client => client.Cut());
        Ends("State_DisconRecvErr1", client => client.Send([4, 0, 0, 0, 1]));
        Ends("State_DisconRecvErr2", client => client.Send([3, 0, 0, 0, 1]));
        Ends("State_DisconRecvErr2", client => client.Send([0, 0, 0, 0x80, 1]));
        Ends("State_DisconRecvErr2", client => client.Send([0xFF, 0xFF, 0xFF, 0xFF, 1]));

        changes.Clear();
        net.DisConnectTimeout();
        online.Host.Step();
        Assert.Empty(changes);
        net.DisConnect(3);
        online.Host.Step();
        Assert.Equal(["State_DisconRecvErr2 State_ClientClose Custom 3"], changes);
        Assert.False(net.IsConnected);

        Connect(online, changes);
        changes.Clear();
        net.DisConnectGM();
        net.DisConnectTimeout();
        Assert.Empty(changes);
        online.Host.Step();
        Assert.Equal(["State_Connected State_Client_GM Custom 4"], changes);

        void Ends(string state, Action<GameClient> fault)
        {
            Connect(online, changes);
            int known = 0;
            net.RegisterCommonCallback((_, _, _, _, _) => known = changes.Count);
            changes.Clear();
            GameClient client = online.Services.Game.Clients[^1];
            client.Send(new GameMessage(1, 0, 0, []));
            fault(client);
            online.Until(() => changes.Count > 0);
            Assert.Equal([$"State_Connected {state} InternalRecvMessageHasError "], changes);
            Assert.Equal(0, known);
        }
    }

    [Fact]
    public void Connecting_to_a_closed_port_or_an_empty_host_fails()
    {
        using var online = new Online();
        using var closed = new ClosedPort();
        var changes = new List<string>();
        NetManager.instance.Connect("127.0.0.1", closed.Number, RecordChanges(changes));
        online.Until(() => changes.Count == 3);
        Assert.Equal("State_Initialized State_ConnectFailed InternalSocketHasError ", changes[^1]);

        changes.Clear();
        NetManager.instance.Connect("", closed.Number, RecordChanges(changes));
        online.Host.Step();
        Assert.Equal("State_Initialized State_ConnectFailed InternalSocketBeginConnectException ", changes[^1]);
    }

    [Theory]
    [InlineData("known")]
    [InlineData("unknown")]
    [InlineData("closed meanwhile")]
    public void A_host_name_is_resolved_without_holding_up_the_frame(string name)
    {
        using var online = new Online();
        using var answer = new ManualResetEventSlim();
        var changes = new List<string>();
        bool isPooled = true;
        ServerAddress.LookUp = _ =>
        {
            // Asset loads need the threads of the pool.
            isPooled = Thread.CurrentThread.IsThreadPoolThread;
            answer.Wait();
            // The server has no IPv6.
            return name == "unknown" ? throw new SocketException((int)SocketError.HostNotFound) : [IPAddress.IPv6Loopback, IPAddress.Loopback];
        };
        try
        {
            NetManager.instance.Connect("game.example", online.Services.Game.Port, RecordChanges(changes));
            online.Host.Step();
            if (name == "closed meanwhile")
                NetManager.instance.DisConnectTimeout();
            answer.Set();
            string last = name switch
            {
                "known" => "State_Initialized State_Connected InternalOnConnectSuccess ",
                "unknown" => "State_Initialized State_ConnectFailed InternalSocketBeginConnectException ",
                _ => "State_DisconTimeout State_ConnectFailed InternalSocketHasError ",
            };
            online.Until(() => changes[^1] == last);
        }
        finally
        {
            ServerAddress.LookUp = Dns.GetHostAddresses;
        }

        Assert.Equal((name == "known", false), (NetManager.instance.IsConnected, isPooled));
    }

    [Fact]
    public void A_replaced_connect_reports_no_failure()
    {
        using var online = new Online();
        using var busy = new BusyServer();
        for (int i = 0; i < 20; i++)
        {
            var changes = new List<string>();
            NetManager.instance.Connect("127.0.0.1", busy.Port, RecordChanges([]));
            NetManager.instance.Connect(online.Services.Game.Host, online.Services.Game.Port, RecordChanges(changes));
            online.Until(() => changes.Count > 0 && changes[^1].StartsWith("State_Initialized State_Connected"));
            Assert.DoesNotContain(changes, change => change.Contains("Failed"));
            Assert.True(NetManager.instance.IsConnected);
        }

        using (var plain = new QUONNet())
        {
            Assert.True(plain.BeginConnectServer("127.0.0.1", busy.Port));
            Assert.False(plain.BeginConnectServer("127.0.0.1", busy.Port));
        }

        // An attempt that is closed but not replaced still reports its failure.
        var ends = new List<string>();
        NetManager.instance.Connect("127.0.0.1", busy.Port, RecordChanges(ends));
        online.Host.Step();
        NetManager.instance.DisConnectTimeout();
        online.Until(() => ends[^1].Contains("Failed"));
        Assert.Equal(["State_Initialized State_DisconTimeout Custom 2", "State_DisconTimeout State_ConnectFailed InternalSocketHasError "], ends[^2..]);
    }

    [Fact]
    public void A_replaced_connect_reports_no_failure_when_the_new_one_fails_at_once()
    {
        using var online = new Online();
        using var busy = new BusyServer();
        var changes = new List<string>();
        NetManager.instance.Connect("127.0.0.1", busy.Port, RecordChanges(changes));
        NetManager.instance.Connect("", busy.Port, RecordChanges(changes));
        // The aborted attempt ends on its own thread; a whole exchange on another connection gives it the time.
        using QUONNet other = Connect(online, online.Services.Game.Port);
        online.Until(() => online.Services.Game.Clients.Count == 1);
        online.Host.Step();
        Assert.Single(changes, change => change.Contains(" State_ConnectFailed "));
    }

    [Fact]
    public void Reconnecting_endlessly_from_the_callback_does_not_hang_the_frame()
    {
        using var host = new HeadlessHost();
        int failures = 0;
        Again(default, default, default, default);
        host.Step();
        Assert.Equal(2, failures);

        void Again(NetState oldState, NetState newState, ENetStateChangeReason reason, int? customReason)
        {
            if (newState is NetState.State_ConnectFailed or NetState.NS_Null)
            {
                failures++;
                NetManager.instance.Connect("", 1, Again);
            }
        }
    }

    [Fact]
    public void A_handler_that_throws_stops_neither_the_others_nor_the_next_message()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var received = new List<string>();
        net.RegisterCommonCallback((_, _, _, _, _) => throw new InvalidOperationException("not today"));
        net.RegisterCommonCallback((id, _, _, _, _) => received.Add($"common {id}"));
        net.Register<Order>(1, (id, _, _, _) => received.Add($"own {id}"));
        for (int i = 0; i < 2; i++)
            net.SendBuffer(1, 0, [], out _);

        online.Until(() => received.Count == 4);

        Assert.Equal(["common 1", "own 1", "common 1", "own 1"], received);
    }

    [Fact]
    public void Large_messages_do_not_stay_in_memory()
    {
        const int count = 50, megabyte = 1 << 20;
        using var online = new Online();
        using var net = new QUONNet();
        net.Connect(online.Services.Game.Host, online.Services.Game.Port, null);
        online.Until(() => online.Services.Game.Clients.Count == 1);
        long before = GC.GetTotalMemory(forceFullCollection: true);

        for (int i = 0; i < count; i++)
            online.Services.Game.Clients[0].Send(new GameMessage(1, 0, 0, new byte[megabyte]));
        var messages = new List<BitMemStream>();
        online.Until(() =>
        {
            if (net.GetOneMessage(out BitMemStream? message))
                messages.Add(message);
            return messages.Count == count;
        });
        messages.ForEach(net.ReturnRecvMsg);
        messages.Clear();

        Assert.InRange(GC.GetTotalMemory(forceFullCollection: true) - before, long.MinValue, count / 10 * megabyte);
    }

    [Fact]
    public void Sending_and_receiving_allocates_nothing()
    {
        using var online = new Online();
        using var server = new Mirror();
        using QUONNet net = Connect(online, server.Port);
        int received = 0;
        net.RegisterCommonCallback((_, _, _, _, _) => received++);
        byte[] body = new byte[200];
        // Fill the queue to its peak once, so that all streams are allocated before measuring.
        for (int i = 0; i < 50; i++)
            net.SendBuffer(1, 0, body, out _);
        online.Until(() => net.PendingCount == 50);
        Exchange(1_000);
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        int streams = IStream._AllocateCount;
        Exchange(5_000);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - bytes, 0, 1000);
        Assert.Equal(streams, IStream._AllocateCount);

        void Exchange(int count)
        {
            net.UpdateConnection();
            for (int end = received + count; received < end;)
            {
                for (int i = 0; i < 50; i++)
                    net.SendBuffer(1, 0, body, out _);
                for (int all = received + 50; received < all; net.UpdateConnection())
                    Assert.True(net.IsConnected);
            }
        }
    }

    private static NetManager Connect(Online online, List<string>? changes = null)
    {
        changes ??= [];
        (int clients, int known) = (online.Services.Game.Clients.Count, changes.Count);
        NetManager.instance.Connect(online.Services.Game.Host, online.Services.Game.Port, RecordChanges(changes));
        online.Until(() => changes.Count > known && changes[^1].StartsWith("State_Initialized State_Connected") && online.Services.Game.Clients.Count > clients);
        return NetManager.instance;
    }

    /// <summary>A standalone connection that delivers only when the test calls UpdateConnection.</summary>
    private static QUONNet Connect(Online online, int port)
    {
        var net = new QUONNet();
        NetState state = default;
        net.Connect("127.0.0.1", port, (_, newState, _, _) => state = newState);
        online.Until(() => net.UpdateConnection() && state == NetState.State_Connected);
        return net;
    }

    private static Action<NetState, NetState, ENetStateChangeReason, int?> RecordChanges(List<string> changes) =>
        (oldState, newState, reason, customReason) => changes.Add($"{oldState} {newState} {reason} {customReason}");

    private static void Read(BitMemStream stream)
    {
        int value = 0;
        stream.Serial(ref value);
    }

    /// <summary>A listener whose backlog is full, so that further connects hang.</summary>
    private sealed class BusyServer : IDisposable
    {
        private readonly TcpListener listener = new(IPAddress.Loopback, 0);
        private readonly TcpClient first = new();

        public BusyServer()
        {
            listener.Start(0);
            first.Connect(IPAddress.Loopback, Port);
        }

        public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

        public void Dispose()
        {
            first.Dispose();
            listener.Dispose();
        }
    }

    /// <summary>Answers every 212 bytes with a 224-byte message, without allocating.</summary>
    private sealed class Mirror : IDisposable
    {
        private readonly TcpListener listener = new(IPAddress.Loopback, 0);

        public Mirror()
        {
            listener.Start();
            new Thread(Serve) { IsBackground = true }.Start();
        }

        public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

        public void Dispose() => listener.Dispose();

        private void Serve()
        {
            using Socket socket = listener.AcceptSocket();
            socket.NoDelay = true;
            byte[] request = new byte[212], answer = new GameMessage(1, 0, 0, new byte[200]).Write(0);
            for (int got = 0, count; (count = socket.Receive(request.AsSpan(got), SocketFlags.None, out _)) > 0;)
            {
                got = (got + count) % request.Length;
                if (got == 0)
                    socket.Send(answer, SocketFlags.None, out _);
            }
        }
    }
}
