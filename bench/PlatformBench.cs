/*
 * Measures the managed side of the platform SDK: tracing an event, recording an error, taking a
 * stack trace and converting a record to JSON and back. Begin registers a bridge with empty
 * methods before it asks for the SDK instance, so the calls that reach the native side cost next
 * to nothing there.
 */
using BenchmarkDotNet.Attributes;
using Engine.Application;
using Engine.Hosting;
using Engine.Native;
using KXSDK;
using KXSDK.Common;
using KXSDK.Extend.StageCrash;
using KXSDK.Interface;

namespace Bench;

/// <summary>Sending an analytics event to the native side, and a JSON round trip of a record.</summary>
[MemoryDiagnoser]
public class PlatformBench
{
    private readonly Dictionary<string, object?> payload = new() { ["domain"] = "http://127.0.0.1:8080/version", ["costTime"] = 120, ["ok"] = true };
    private readonly KXNotification notification = new() { Id = 100, Title = "title", Body = "body", DelayMs = 3000 };
    private HeadlessHost host = null!;
    private QuonSDK sdk = null!;
    private string trace = "";

    [GlobalSetup]
    public void Begin()
    {
        host = new HeadlessHost();
        NativeSide.Register("com.quon.sdk.stage.StageBridge", static () => new Silent());
        sdk = QuonSDK.Instance;
        // Taken once here, so that RecordError leaves out the cost of the trace, which
        // TraceOfError measures alone.
        trace = Log.StackTrace();
    }

    [GlobalCleanup]
    public void End() => host.Dispose();

    [Benchmark]
    public void TraceEvent() => sdk.TraceEvent(KXReportType.BI, "LaunchPingSuccess", payload);

    /// <summary>What the crash capture adds to a logged error.</summary>
    [Benchmark]
    public void RecordError() => StageCrashWrapper.HandleLog("Failed to load", trace, LogKind.Error);

    [Benchmark]
    public string TraceOfError() => Log.StackTrace();

    [Benchmark]
    public object? JsonRoundTrip() => KXJson.ReadObject(notification.ToJSON()).ModelObject(typeof(KXNotification));

    /// <summary>
    /// It implements no interface, so its methods can only be found by name and parameters, which
    /// must stay as the callers expect them.
    /// </summary>
    private sealed class Silent
    {
        public void setSceneObjectName(string name) { }

        public void recordException(string name, string reason, string frames) { }

        public void traceEvent(int type, string name, string payload) { }
    }
}
