using System.Text.Json;
using Engine.Application;
using KXSDK;
using KXSDK.Extend.StageCrash;

namespace Client.Tests.Platform;

public sealed class CrashTests : SdkFixture
{
    [Theory]
    [InlineData("Game.Player.Move (System.Int32 x) (at Assets/Scripts/Player.cs:42)", "Game.Player Move Player.cs 42 Game.Player.Move (System.Int32 x)")]
    [InlineData(@"Game.A`1[T].Do(T x) (at C:\src\A.cs:7)", "Game.A`1[T] Do A.cs 7 Game.A`1[T].Do(T x)")]
    [InlineData("Foo.Bar ()", "Foo Bar Foo 0 ")]
    [InlineData("Foo.Bar () (at /<filename unknown>:0)", "Foo Bar Foo 0 Foo.Bar ()")]
    [InlineData("no frame", null)]
    [InlineData("", null)]
    [InlineData("[long]", null)]
    public void Stack_trace_lines_are_parsed_into_frames_or_skipped(string line, string? frame)
    {
        // A naive search for a frame in this line takes hours.
        line = line == "[long]" ? string.Concat(Enumerable.Repeat("a.b(", 20_000)) : line;
        Assert.Equal(frame == null ? [] : [frame], StackTraceParser.ParseStackTraceString(line + "\n").Select(found => string.Join(" ", found.Values)));
    }

    [Theory]
    [InlineData("NullReferenceException: not set", "NullReferenceException", "not set")]
    [InlineData("Bad thing: happened: twice", "Exception", "Bad thing: happened: twice")]
    [InlineData("Connection lost", "Exception", "Connection lost")]
    public void A_log_message_is_split_into_kind_and_reason(string message, string kind, string reason) =>
        Assert.Equal((kind, reason), StageCrashWrapper.GetMessageParts(message));

    [Fact]
    public void Each_error_in_the_log_is_recorded_once()
    {
        QuonSDK.Instance.Init(null);
        QuonSDK.Instance.Init(null);
        Sdk.Take();
        Log.Info("fine");
        Log.Warning("odd");
        Log.Error("Connection lost");
        var thread = new Thread(() => Log.Exception(new InvalidOperationException("from elsewhere")));
        thread.Start();
        thread.Join();
        Host.Step();
        string[] records = Sdk.Take();
        Assert.Equal(2, records.Length);
        Assert.StartsWith("recordException(Exception, Connection lost, [{\"class\":\"Client.Tests.Platform.CrashTests\","
            + "\"method\":\"Each_error_in_the_log_is_recorded_once\",\"file\":\"CrashTests.cs\"", records[0]);
        Assert.StartsWith("recordException(InvalidOperationException, from elsewhere, [", records[1]);

        Sdk.Answers["recordException"] = new IOException("disk full");
        Log.Error("again");
        Host.Step(frames: 3);
        Assert.Single(Sdk.Take());
        Assert.Contains(Host.Entries, entry => entry.Kind == LogKind.Warning && entry.Text.Contains("disk full"));
    }

    [Fact]
    public void An_unhandled_exception_is_recorded_on_its_own_thread()
    {
        _ = QuonSDK.Instance;
        Sdk.Take();
        Exception? thrown = null;
        var thread = new Thread(() =>
        {
            try
            {
                throw new TimeoutException("too late");
            }
            catch (Exception e)
            {
                thrown = e;
                StageCrashWrapper.HandleException(null, new UnhandledExceptionEventArgs(e, isTerminating: true));
            }
        });
        thread.Start();
        thread.Join();
        string record = Assert.Single(Sdk.Take());
        Assert.StartsWith("recordException(TimeoutException, too late, [", record);
        Assert.Contains("\"file\":\"CrashTests.cs\"", record);

        StageCrashWrapper.LogException(new CrashException("Kind", "reason", null));
        Assert.Equal(["recordException(Kind, reason, [])"], Sdk.Take());
        Assert.Equal("too late", CrashException.FromException(thrown!).Message);
    }

    [Fact]
    public void A_log_entry_without_a_stack_trace_gets_the_current_one()
    {
        _ = QuonSDK.Instance;
        Sdk.Take();
        StageCrashWrapper.HandleLog("lost", "", LogKind.Error);
        string frames = Assert.Single(Sdk.Take())["recordException(Exception, lost, ".Length..^1];
        Assert.Contains(JsonDocument.Parse(frames).RootElement.EnumerateArray(),
            frame => frame.GetProperty("method").GetString() == nameof(A_log_entry_without_a_stack_trace_gets_the_current_one));
    }
}
