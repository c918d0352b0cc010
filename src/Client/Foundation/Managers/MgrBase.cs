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
    /// Updates the managers, newest first. A manager added during the loop is first updated in the next frame. The first exception is thrown once all
    /// have been updated.
    /// </summary>
    public static void UpdateAll(float deltaTime) =>
        CallEach(s_UpdateMgrList, newestFirst: true, deltaTime, static (manager, delta) => manager.OnUpdate(delta));

    /// <inheritdoc cref="UpdateAll"/>
    public static void LateUpdate(float deltaTime) =>
        CallEach(s_LateUpdateMgrList, newestFirst: true, deltaTime, static (manager, delta) => manager.OnLateUpdate(delta));

    public static void Focus(bool hasFocus) =>
        CallEach(s_FocusMgrList, newestFirst: false, hasFocus, static (manager, focused) => manager.OnFocus(focused));

    /// <summary>Clears all managers. The first exception is thrown once all have been cleared.</summary>
    public static void ClearAll() => CallEach(s_MgrList, newestFirst: false, 0, static (manager, _) => manager.Clear());

    /// <inheritdoc cref="ClearAll"/>
    public static void ReturnLoginAll() => CallEach(s_MgrList, newestFirst: false, 0, static (manager, _) => manager.ReturnLogin());

    /// <summary>Resets all managers for a return to the login screen. Exceptions are logged.</summary>
    public static void ClearAndReturnLogin()
    {
        foreach (Action step in (Action[])[ClearAll, ReturnLoginAll])
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                LeveledLog.Error(e.ToString());
            }
        }
    }

    internal static void ReConnectAll() => CallEach(s_MgrList, newestFirst: false, 0, static (manager, _) => manager.OnReConnect());

    /// <summary>Called once, after the manager is created and registered.</summary>
    protected virtual void OnInit() { }
    public virtual void OnUpdate(float deltaTime) { }
    public virtual void OnLateUpdate(float deltaTime) { }
    public virtual void OnReConnect() { }
    public virtual void Clear() { }
    internal virtual void ReturnLogin() { }
    internal virtual void OnFocus(bool hasFocus) { }

    private static void CallEach<T>(List<MgrBase> managers, bool newestFirst, T argument, Action<MgrBase, T> call)
    {
        FirstError error = default;
        int count = managers.Count;
        for (int n = 0; n < count; n++)
        {
            // A manager may add and remove others.
            if (managers.ElementAtOrDefault(newestFirst ? count - 1 - n : n) is { } manager)
                error.Run(static step => step.call(step.manager, step.argument), (call, manager, argument));
        }

        error.Throw();
    }

    private static void ResetStatics()
    {
        s_MgrList.Clear();
        s_UpdateMgrList.Clear();
        s_LateUpdateMgrList.Clear();
        s_FocusMgrList.Clear();
        s_Parent = null;
    }
}
