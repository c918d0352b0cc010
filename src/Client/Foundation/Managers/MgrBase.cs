using Engine.Application;
using Engine.Scene;

/// <summary>Base of the client's managers, and the registry through which the launcher reaches them.</summary>
public abstract class MgrBase
{
    /// <summary>Every manager, in the order of creation.</summary>
    public static readonly List<MgrBase> s_MgrList = [];
    /// <summary>Those called in every frame.</summary>
    public static readonly List<MgrBase> s_UpdateMgrList = [];
    /// <summary>Those called late in every frame; one that is listed twice is called twice.</summary>
    public static readonly List<MgrBase> s_LateUpdateMgrList = [];
    /// <summary>Those told when the window gets or loses the focus.</summary>
    public static readonly List<MgrBase> s_FocusMgrList = [];
    /// <summary>The launcher's transform, under which the game may place objects of its managers.</summary>
    public static Transform? s_Parent;

    static MgrBase() => App.Ended += Forget;

    /// <summary>Calls the managers of the frame, the newest first. What joins meanwhile waits for the next frame.</summary>
    public static void UpdateAll(float deltaTime)
    {
        for (int i = s_UpdateMgrList.Count - 1; i >= 0; i--)
            s_UpdateMgrList[i]?.OnUpdate(deltaTime);
    }

    public static void LateUpdate(float deltaTime)
    {
        for (int i = s_LateUpdateMgrList.Count - 1; i >= 0; i--)
            s_LateUpdateMgrList[i]?.OnLateUpdate(deltaTime);
    }

    public static void Focus(bool hasFocus)
    {
        foreach (MgrBase manager in s_FocusMgrList)
            manager.OnFocus(hasFocus);
    }

    public static void ClearAll()
    {
        foreach (MgrBase manager in s_MgrList)
            manager.Clear();
    }

    public static void ReturnLoginAll()
    {
        foreach (MgrBase manager in s_MgrList)
            manager.ReturnLogin();
    }

    /// <summary>The way back to the login. The first manager that fails ends it.</summary>
    public static void ClearAndReturnLogin()
    {
        try
        {
            ClearAll();
            ReturnLoginAll();
        }
        catch (Exception e)
        {
            LeveledLog.Error(e.ToString());
        }
    }

    internal static void ReConnectAll()
    {
        for (int i = 0; i < s_MgrList.Count; i++)
            s_MgrList[i]?.OnReConnect();
    }

    /// <summary>Once, when the manager exists and is registered.</summary>
    protected virtual void OnInit() { }
    public virtual void OnUpdate(float deltaTime) { }
    public virtual void OnLateUpdate(float deltaTime) { }
    public virtual void OnReConnect() { }
    public virtual void Clear() { }
    internal virtual void ReturnLogin() { }
    internal virtual void OnFocus(bool hasFocus) { }

    private static void Forget()
    {
        s_MgrList.Clear();
        s_UpdateMgrList.Clear();
        s_LateUpdateMgrList.Clear();
        s_FocusMgrList.Clear();
        s_Parent = null;
    }
}
