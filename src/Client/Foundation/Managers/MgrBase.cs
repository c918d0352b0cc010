using Engine.Application;
using Engine.Scene;

/// <summary>Base of the client's managers, and the registry through which the launcher reaches them.</summary>
public abstract class MgrBase
{
    /// <summary>Every manager, in the order of creation.</summary>
    public static readonly List<MgrBase> s_MgrList = [];
    /// <summary>The managers that get <see cref="OnUpdate"/>.</summary>
    public static readonly List<MgrBase> s_UpdateMgrList = [];
    /// <summary>The managers that get <see cref="OnLateUpdate"/>; one that is listed twice is called twice.</summary>
    public static readonly List<MgrBase> s_LateUpdateMgrList = [];
    /// <summary>The managers that are notified when the window gains or loses focus.</summary>
    public static readonly List<MgrBase> s_FocusMgrList = [];
    /// <summary>The launcher's transform, which the game can use as the parent of its managers' objects.</summary>
    public static Transform? s_Parent;

    static MgrBase() => App.Ended += ResetStatics;

    /// <summary>
    /// Updates the managers, newest first. A manager added during the loop is first updated in the next frame. An exception propagates and skips the rest
    /// for this frame.
    /// </summary>
    public static void UpdateAll(float deltaTime)
    {
        for (int i = s_UpdateMgrList.Count - 1; i >= 0; i--)
            s_UpdateMgrList[i]?.OnUpdate(deltaTime);
    }

    /// <inheritdoc cref="UpdateAll"/>
    public static void LateUpdate(float deltaTime)
    {
        for (int i = s_LateUpdateMgrList.Count - 1; i >= 0; i--)
            s_LateUpdateMgrList[i]?.OnLateUpdate(deltaTime);
    }

    public static void Focus(bool hasFocus) => s_FocusMgrList.ForEach(manager => manager.OnFocus(hasFocus));

    // These two loop over a copy, because a manager may create others while it is reset.
    public static void ClearAll() => Array.ForEach(s_MgrList.ToArray(), static manager => manager.Clear());

    public static void ReturnLoginAll() => Array.ForEach(s_MgrList.ToArray(), static manager => manager.ReturnLogin());

    /// <summary>Resets all managers for a return to the login screen. An exception is logged and ends the reset.</summary>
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

    /// <summary>Called once, after the manager is created and registered.</summary>
    protected virtual void OnInit() { }
    public virtual void OnUpdate(float deltaTime) { }
    public virtual void OnLateUpdate(float deltaTime) { }
    public virtual void OnReConnect() { }
    public virtual void Clear() { }
    internal virtual void ReturnLogin() { }
    internal virtual void OnFocus(bool hasFocus) { }

    private static void ResetStatics()
    {
        s_MgrList.Clear();
        s_UpdateMgrList.Clear();
        s_LateUpdateMgrList.Clear();
        s_FocusMgrList.Clear();
        s_Parent = null;
    }
}
