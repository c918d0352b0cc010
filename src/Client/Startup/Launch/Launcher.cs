using System.Globalization;
using Engine.Application;
using Engine.Scene;
using Game.AOT;
using QUONNetwork;
using varn;

/// <summary>Starts the client from the first scene, and drives its managers in every frame.</summary>
public class Launcher : StageBehaviour
{
    public bool m_ClearMemoryBeforeUpdate;

    private static Launcher? instance;
    private eReturnLoginReason returnLoginReason;

    static Launcher() => App.Ended += static () => instance = null;

    /// <summary>The one launcher, once it has been created.</summary>
    public static Launcher? Instance => instance;

    /// <summary>Whether the game has taken over: from then on an update ends where it is, and the game goes on by itself.</summary>
    public bool inited { get; set; }

    /// <summary>Why the game last wanted an update.</summary>
    public eReturnLoginReason ReturnLoginReason => returnLoginReason;

    /// <summary>Looks for new versions from inside the game.</summary>
    public void TryToUpdateResource(eReturnLoginReason reason)
    {
        returnLoginReason = reason;
        ResourceCore.GetInstance().ClearDownload();
        GameStateManager.Instance.OnEnterGameHotUpdate();
    }

    /// <summary>Drives the managers once more in this frame.</summary>
    public void Relaunch() => MgrBase.UpdateAll(Time.Delta);

    protected override void OnCreated()
    {
        Log.Info($"[Profiler]AOT Awake Start,Time={Time.Real}");
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchAwake);
        PerformanceTime.Start();
        instance = this;
        MgrBase.s_Parent = Transform;
        // The first text from the pool would otherwise be made in the middle of the game.
        PooledText.Open().Dispose();
    }

    protected override void OnStarted()
    {
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchStartBegin);
        FixCulture();
        FaultlineHelper.OnInitCrash();
        GameStateManager.instance.InitGameStateMachine();
        SceneObject.KeepAcrossScenes();
        SDKtoLua.SentBIEvent(BIEvent.BI_Event_LaunchStartEnd);
        GameStateManager.instance.OnStartGame();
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

    /// <summary>Numbers and dates look alike on every device: configuration texts and servers rely on it.</summary>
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
