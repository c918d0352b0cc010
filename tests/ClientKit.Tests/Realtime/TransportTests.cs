using System.Runtime.CompilerServices;
using Engine.Hosting;
using Plugins.ORVKStageWebSocketSDK;
using Services;
using Services.Gateway;

namespace ClientKit.Tests.Realtime;

public sealed class TransportTests
{
    [Fact]
    public void Messages_of_any_length_arrive_whole_and_in_order()
    {
        using var host = new HeadlessHost();
        using var services = LocalServices.Start();
        var (connection, events) = Open(services);
        Assert.False(connection.SendAsync("too early"));
        Pump(host, connection, () => events.Count == 2);
        GatewaySession server = services.Gateway.Sessions[0];
        byte[] large = new byte[20_000];
        Random.Shared.NextBytes(large);
        byte[]? arrived = null;
        connection.OnMessage += (_, message) => arrived ??= message.RawData!.Length == large.Length ? message.RawData : null;
        server.Send(large, parts: 3);
        server.Send("small");
        Pump(host, connection, () => events.Count == 4);
        Assert.Equal(["Binary 20000", "Text 5"], events[2..]);
        Assert.Equal(large, arrived);
    }

    [Fact]
    public void A_second_connect_and_null_messages_are_refused_without_closing_the_connection()
    {
        using var host = new HeadlessHost();
        using var services = LocalServices.Start();
        var (connection, events) = Open(services);
        Pump(host, connection, () => events.Count == 2);
        GatewaySession server = services.Gateway.Sessions[0];
        Assert.False(connection.ConnectAsync(services.Address));
        Assert.Equal(services.Address, connection.Address);
        Assert.False(connection.SendAsync((string?)null));
        Assert.False(connection.SendAsync((byte[]?)null));
        Assert.True(connection.SendAsync("still open"));
        Pump(host, connection, () => server.Texts.Count == 1);
        Assert.Equal("error Socket is busy.", events[^1]);
    }

    [Fact]
    public void A_close_frame_sets_IsForceClose_but_a_dropped_connection_does_not()
    {
        using var host = new HeadlessHost();
        using var services = LocalServices.Start();
        foreach (bool cut in (bool[])[false, true])
        {
            var (connection, events) = Open(services);
            Pump(host, connection, () => events.Count == 2);
            if (cut)
                services.Gateway.Sessions[^1].Cut();
            else
                services.Gateway.Sessions[^1].Close();
            Pump(host, connection, () => events[^1].StartsWith("close"));
            Assert.Equal("close 0", events[^1]);
            Assert.Equal(cut, events[^2].StartsWith("error"));
            Assert.Equal(!cut, connection.IsForceClose);
            Assert.Equal(WebSocketState.Closed, connection.ReadyState);
            Assert.Equal("socket is null!", connection.State);
        }
    }

    [Fact]
    public void Closing_discards_unsent_messages()
    {
        using var host = new HeadlessHost();
        using var services = LocalServices.Start();
        var (connection, events) = Open(services);
        Pump(host, connection, () => events.Count == 2);
        GatewaySession server = services.Gateway.Sessions[0];
        // 20 MB exceed the socket buffers, so this send stays pending until the server resumes reading.
        server.Stall();
        connection.SendAsync(new byte[20_000_000]);
        connection.SendAsync("dropped");
        connection.CloseAsync();
        server.Resume();
        Pump(host, connection, () => events[^1] == "close 0");
        Assert.Empty(server.Texts);
    }

    private static (WebSocket Connection, List<string> Events) Open(LocalServices services)
    {
        var connection = new WebSocket();
        var events = new List<string>();
        connection.OnOpen += (_, _) => events.Add("open");
        connection.OnMessage += (_, message) => events.Add($"{message.Opcode} {message.RawData!.Length}");
        connection.OnError += (_, error) => events.Add("error " + error.Message);
        connection.OnClose += (_, close) => events.Add("close " + close.Code);
        string query = SessionManager.Instance.CreatUrlParams("app", "42", 7, 1, 2, 3);
        Assert.True(connection.ConnectAsync(services.Address.Replace("http", "ws") + GatewayService.Path + query));
        return (connection, events);
    }

    private static void Pump(HeadlessHost host, WebSocket connection, Func<bool> test, [CallerArgumentExpression(nameof(test))] string text = "") =>
        host.WaitUntil(
            () =>
            {
                connection.UpdateConnection();
                return test();
            },
            text: text);
}
