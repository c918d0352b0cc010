using System.Globalization;
using Engine.Application;
using Engine.Scene;
using Game.AOT;
using QUON.HotUpdate;
using QUONNetwork;
using varn;

/// <summary>Starts the client from the first scene, and updates its managers in every frame.</summary>
public class Launcher : StageBehaviour
{
    public bool m_ClearMemoryBeforeUpdate;

    private static Launcher? instance;
    private eReturnLoginReason returnLoginReason;

    static Launcher() => App.Ended += static () => instance = null;

    /// <summary>The launcher; null until it has been created.</summary>
    public static Launcher? Instance => instance;

    /// <summary>True once the game has taken over. From then on, a finished update no longer enters the GameInit state.</summary>
    public bool inited { get; set; }

    /// <summary>The reason passed to the last <see cref="TryToUpdateResource"/>.</summary>
    public eReturnLoginReason ReturnLoginReason => returnLoginReason;

    /// <summary>Cancels all downloads and runs the update flow again from inside the game.</summary>
    public void TryToUpdateResource(eReturnLoginReason reason)
    {
        returnLoginReason = reason;
        ResourceCore.GetInstance().ClearDownload();
        GameStateManager.Instance.OnEnterGameHotUpdate();
    }

    /// <summary>Updates all managers one extra time in this frame.</summary>
    public void Relaunch() => MgrBase.UpdateAll(Time.Delta);

    protected override void OnCreated()
    {
        Log.Info($"[Profiler]AOT Awake Start,Time={Time.Real}");
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchAwake);
        PerformanceTime.Start();
        instance = this;
        MgrBase.s_Parent = Transform;
        // Warm up the text pool, so that its first allocation doesn't happen during play.
        PooledText.Open().Dispose();
    }

    protected override void OnStarted()
    {
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchStartBegin);
        FixCulture();
        Callbacks.Run(FaultlineHelper.OnInitCrash);
        GameStateManager.instance.InitGameStateMachine();
        SceneObject.KeepAcrossScenes();
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchStartEnd);
        HotUpdateManager.RunOrShowFailure(GameStateManager.instance.OnStartGame);
        PerformanceTime.LogStep("AOT Laucher Start End");
    }

    protected override void OnFrame() => MgrBase.UpdateAll(Time.Delta);

    protected override void OnLateFrame() => MgrBase.LateUpdate(Time.Delta);

    protected override void OnFocusChanged(bool focused) => MgrBase.Focus(focused);

    protected override void OnQuitting()
    {
        Log.Info(" Launcher OnApplicationQuit");
        try
        {
            NetManager.GetInstance().Clear();
        }
        catch (Exception e)
        {
            Log.Error(e.ToString());
            throw;
        }
    }

    /// <summary>Sets one culture on every device: configuration strings and servers rely on its number and date formats.</summary>
    private static void FixCulture()
    {
        var culture = new CultureInfo("en-US");
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.DefaultThreadCurrentUICulture = culture;
        CultureInfo.CurrentCulture = CultureInfo.CurrentUICulture = culture;
    }
}

public enum eReturnLoginReason
{
    None = 0,
    ChangeServer = 1,
    KVK = 2,
    ForceUpdate = 3,
}
