using Engine.Hosting;
using Plugins.ORVKCommonDataSDK;
using Plugins.OrvkUtilSDK;
using Services;

namespace ClientKit.Tests;

/// <summary>A client in a world of its own, beside the services that it talks to.</summary>
internal sealed class Kit : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("quon-kit-").FullName;

    public Kit()
    {
        Host = Start();
    }

    public LocalServices Services { get; } = LocalServices.Start();

    public HeadlessHost Host { get; private set; }

    /// <summary>Everything that the client logged, also before a restart.</summary>
    public List<string> Log { get; } = [];

    /// <summary>The client's persistent folder; it survives restarts.</summary>
    public string Persistent => folder;

    public static void Init(string userId = "42", string appId = "quon") => CommonDataSDK.Init(appId, "device", userId, 7, 0, 0);

    /// <summary>Loads the configuration and gives the order of the callbacks.</summary>
    public List<string> Load()
    {
        var events = new List<string>();
        CommonDataSDK.InitConfig(() => events.Add("server"), text => events.Add(text == null ? "no copy" : "copy"), _ => events.Add("text"), () => events.Add("error"), 0);
        Host.WaitUntil(() => events.Exists(what => what is "server" or "error"));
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

    /// <summary>The program ends and starts again in the same folders.</summary>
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
