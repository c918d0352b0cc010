using System.Net;
using System.Net.Sockets;
using Engine.Hosting;
using QUONNetwork;
using Services.Game;

namespace Client.Tests.Network;

public sealed class GameConnectionTests
{
    [Fact]
    public void A_message_has_a_head_and_a_number_even_when_it_cannot_be_sent()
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
    public void Messages_go_to_the_server_and_their_answers_to_all_who_listen()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var heard = new List<string>();
        List<int> listed = [5], both = [5];
        QUONNet.s_LuaCallBack = (_, id, sequence, serverSequence, serverId, stream) =>
        {
            heard.Add($"game {id} {sequence} {serverSequence} {serverId} at {stream.GetPos()}");
            Read(stream);
        };
        MsgCommonCallbackDelegate common = (id, _, _, _, stream) => heard.Add($"all {id} at {stream.GetPos()}");
        net.RegisterCommonCallback(common);
        net.RegisterCommonCallback((_, _, _, _, stream) => Read(stream));
        net.RegisterCommonCallback(common);
        net.Register<Order>(5, (_, _, _, _) => heard.Add("replaced"));
        net.Register<Order>(5, (id, sequence, serverId, order) => heard.Add($"{id} {sequence} {serverId} {order.Name}"));
        net.Register<Order>(5, null);

        // One of the common handlers consumes the first four bytes of the body.
        byte[] body = [0, 0, 0, 0, 0x12, 5, .. "bread"u8];
        net.SendBuffer(0x10005, 3, body, out int first);
        online.Until(() => heard.Count == 2);
        Assert.Equal(["all 5 at 28", $"5 {first} 3 bread"], heard);

        heard.Clear();
        net.Register(listed);
        net.SendBuffer(5, 3, body, out int second);
        online.Until(() => heard.Count == 3);
        Assert.Equal([$"game 5 {second} 2 3 at 24", "all 5 at 28", $"5 {second} 3 bread"], heard);

        heard.Clear();
        net.RegisterBoth(both);
        net.SendBuffer(5, 3, body, out _);
        online.Until(() => heard.Count >= 3);
        // For an id in both lists, the position is restored only to where the first call left it.
        Assert.EndsWith("at 24", heard[0]);
        Assert.EndsWith("at 28", heard[1]);
        Assert.Equal("all 5 at 32", heard[2]);
    }

    [Fact]
    public void A_typed_handler_is_spared_what_is_no_message()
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
        Assert.Equal(["msgId = 1, MsgStreamCallbackDelegate : data is null", "msgId = 2, callback error = not today"], online.Complaints.Skip(1));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Messages_arrive_whole_however_they_travel(bool byteByByte)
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
    public void A_message_shorter_than_its_head_reads_as_zeros()
    {
        using var online = new Online();
        NetManager net = Connect(online);
        var heard = new List<(int, int, ushort)>();
        net.RegisterCommonCallback((id, sequence, _, serverId, _) => heard.Add((id, sequence, serverId)));
        GameClient client = online.Services.Game.Clients[0];
        client.Send(new GameMessage(0xFFFF, -1, 0xFFFF, [1, 2, 3]).Write(-1));
        client.Send([6, 0, 0, 0, 9, 0]);
        online.Until(() => heard.Count == 2);
        Assert.Equal([(0xFFFF, -1, 0xFFFF), (9, 0, 0)], heard);
    }

    [Fact]
    public void The_thread_stops_reading_while_the_frame_does_not_take_messages()
    {
        using var online = new Online();
        using QUONNet net = Connect(online, online.Services.Game.Port);
        // Stepping the host delivers nothing: NetManager doesn't own this connection.
        online.Until(() => online.Services.Game.Clients.Count == 1);
        int heard = 0;
        net.RegisterCommonCallback((id, _, _, _, _) => Assert.Equal(heard++, id));
        for (int i = 0; i < 1000; i++)
            online.Services.Game.Clients[0].Send(new GameMessage((ushort)i, 0, 0, []));
        int[] perFrame = new int[2];
        for (int i = 0; i < 2; i++)
        {
            int before = heard;
            online.Until(() => net.Waiting == ThreadReviceNet.QUEUE_SIZE - 1);
            net.UpdateConnection();
            perFrame[i] = heard - before;
        }

        Assert.Equal([399, 399], perFrame);
        online.Until(() => net.UpdateConnection() && heard == 1000);

        // Now both threads run concurrently at full speed.
        heard = 0;
        for (int i = 0; i < 20_000; i++)
            online.Services.Game.Clients[0].Send(new GameMessage((ushort)i, 0, 0, new byte[200]));
        while (net.IsConnected && heard < 20_000)
            net.UpdateConnection();
        Assert.Equal(20_000, heard);
    }

    [Fact]
    public void Each_end_of_a_connection_has_its_state()
    {
        using var online = new Online();
        var changes = new List<string>();
        NetManager net = Connect(online, changes);
        Assert.Equal(
            ["NS_Null State_ClientClose Custom 5", "State_ClientClose State_Initialized InternalSocketInit ", "State_Initialized State_Connected InternalOnConnectSuccess "],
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
    public void A_server_that_is_not_there_is_a_failed_connect()
    {
        using var online = new Online();
        using var closed = new ClosedPort();
        var changes = new List<string>();
        NetManager.instance.Connect("127.0.0.1", closed.Number, Note(changes));
        online.Until(() => changes.Count == 3);
        Assert.Equal("State_Initialized State_ConnectFailed InternalSocketHasError ", changes[^1]);

        changes.Clear();
        NetManager.instance.Connect("", closed.Number, Note(changes));
        online.Host.Step();
        Assert.Equal("State_Initialized State_ConnectFailed InternalSocketBeginConnectException ", changes[^1]);
    }

    [Fact]
    public void A_new_connect_silences_the_one_before()
    {
        using var online = new Online();
        using var busy = new BusyServer();
        for (int i = 0; i < 20; i++)
        {
            var changes = new List<string>();
            NetManager.instance.Connect("127.0.0.1", busy.Port, Note([]));
            NetManager.instance.Connect(online.Services.Game.Host, online.Services.Game.Port, Note(changes));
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
        NetManager.instance.Connect("127.0.0.1", busy.Port, Note(ends));
        online.Host.Step();
        NetManager.instance.DisConnectTimeout();
        online.Until(() => ends[^1].Contains("Failed"));
        Assert.Equal(["State_Initialized State_DisconTimeout Custom 2", "State_DisconTimeout State_ConnectFailed InternalSocketHasError "], ends[^2..]);
    }

    [Fact]
    public void A_connect_that_fails_at_once_also_silences_the_one_before()
    {
        using var online = new Online();
        using var busy = new BusyServer();
        var changes = new List<string>();
        NetManager.instance.Connect("127.0.0.1", busy.Port, Note(changes));
        NetManager.instance.Connect("", busy.Port, Note(changes));
        // The aborted attempt ends on the thread pool; a whole exchange on another connection gives it the time.
        using QUONNet other = Connect(online, online.Services.Game.Port);
        online.Until(() => online.Services.Game.Clients.Count == 1);
        online.Host.Step();
        Assert.Single(changes, change => change.Contains(" State_ConnectFailed "));
    }

    [Fact]
    public void Connecting_again_and_again_in_the_callback_lets_the_frame_end()
    {
        using var host = new HeadlessHost();
        int failures = 0;
        Again(default, default, default, default);
        host.Step();
        Assert.InRange(failures, 100, 1000);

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
    public void Messages_leave_no_garbage()
    {
        using var online = new Online();
        using var server = new Mirror();
        using QUONNet net = Connect(online, server.Port);
        int heard = 0;
        net.RegisterCommonCallback((_, _, _, _, _) => heard++);
        byte[] body = new byte[200];
        // Fill the queue to its peak once, so that all streams are allocated before measuring.
        for (int i = 0; i < 50; i++)
            net.SendBuffer(1, 0, body, out _);
        online.Until(() => net.Waiting == 50);
        Exchange(1_000);
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        int streams = IStream._AllocateCount;
        Exchange(5_000);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - bytes, 0, 1000);
        Assert.Equal(streams, IStream._AllocateCount);

        void Exchange(int count)
        {
            net.UpdateConnection();
            for (int end = heard + count; heard < end;)
            {
                for (int i = 0; i < 50; i++)
                    net.SendBuffer(1, 0, body, out _);
                for (int all = heard + 50; heard < all; net.UpdateConnection())
                    Assert.True(net.IsConnected);
            }
        }
    }

    private static NetManager Connect(Online online, List<string>? changes = null)
    {
        changes ??= [];
        int before = online.Services.Game.Clients.Count;
        NetManager.instance.Connect(online.Services.Game.Host, online.Services.Game.Port, Note(changes));
        online.Until(() => changes.Count > 0 && changes[^1].StartsWith("State_Initialized State_Connected") && online.Services.Game.Clients.Count > before);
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

    private static Action<NetState, NetState, ENetStateChangeReason, int?> Note(List<string> changes) =>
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
