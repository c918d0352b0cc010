using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;
using Services;

namespace ClientKit.Tests;

/// <summary>A headless client with its own persistent folder and its own local services.</summary>
internal sealed class Kit : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-kit-").FullName;

    public Kit()
    {
        Host = Start();
    }

    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; private set; }

    /// <summary>The log lines of the runs that have ended. Those of the current run are in <see cref="Host"/>.</summary>
    public List<string> Log { get; } = [];

    /// <summary>The client's persistent folder; it survives restarts.</summary>
    public string Persistent => folder;

    public static void Init(string userId = "42", string appId = "quon") => CommonDataSDK.Init(appId, "device", userId, 7, 0, 0);

    /// <summary>Loads the configuration and returns the names of the invoked callbacks, in order.</summary>
    public List<string> Load()
    {
        var events = new List<string>();
        CommonDataSDK.InitConfig(() => events.Add("server"), text => events.Add(text == null ? "no copy" : "copy"),
            _ => events.Add("text"), () => events.Add("error"), 0);
        Host.WaitUntil(() =>
        {
            // Long frames, because a load after a failed one starts a second later.
            Host.Step(0.1f);
            return events.Exists(what => what is "server" or "error");
        });
        return events;
    }

    public T Run<T>(Task<T> task)
    {
        Host.WaitUntil(() => task.IsCompleted);
        return task.GetAwaiter().GetResult();
    }

    public void Run(Task task)
    {
        Host.WaitUntil(() => task.IsCompleted);
        task.GetAwaiter().GetResult();
    }

    /// <summary>Simulates a restart of the client with the same persistent folder.</summary>
    public void Restart()
    {
        End();
        Host = Start();
    }

    public void Dispose()
    {
        End();
        Services.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private HeadlessHost Start()
    {
        var host = new HeadlessHost(new HostSettings { Persistent = folder, Values = new Dictionary<string, string> { ["Kit.Host"] = Services.Address } });
        foreach (string package in (string[])[UtilSDKV2Log.PACKAGE_NAME, CommonDataSDKLog.PACKAGE_NAME])
        {
            ORVKUtilSDKLog.EnableConsoleLog(package, true);
            ORVKUtilSDKLog.OpenFileLog(package, true);
        }

        return host;
    }

    private void End()
    {
        Log.AddRange(Host.Entries.Select(entry => entry.Text));
        Host.Dispose();
    }
}
