using Engine.Application;

/// <summary>A singleton manager, created on first use and then updated every frame. Main thread only.</summary>
public abstract class Singleton<T> : MgrBase where T : Singleton<T>, new()
{
    private static T? current;

    static Singleton() => App.Ended += static () => current = null;

    public static T instance => GetInstance();

    public static T Instance => GetInstance();

    public static T GetInstance() => current ?? Create();

    /// <summary>Whether the instance exists, without creating it.</summary>
    public static bool CheckInstance() => current != null;

    /// <summary>Turns the per-frame <see cref="MgrBase.OnUpdate"/> call on or off.</summary>
    public bool UpdateEnable
    {
        set
        {
            if (!value)
                s_UpdateMgrList.Remove(this);
            else if (!s_UpdateMgrList.Contains(this))
                s_UpdateMgrList.Add(this);
        }
    }

    /// <summary>Each assignment of true adds one <see cref="MgrBase.OnLateUpdate"/> call per frame; false removes them all.</summary>
    public bool lateUpdateEnable
    {
        set => SetListed(s_LateUpdateMgrList, value);
    }

    /// <summary>Each assignment of true adds one <see cref="MgrBase.OnFocus"/> call per focus change; false removes them all.</summary>
    internal bool focusEnable
    {
        set => SetListed(s_FocusMgrList, value);
    }

    private static T Create()
    {
        var created = new T();
        current = created;
        s_MgrList.Add(created);
        s_UpdateMgrList.Add(created);
        created.OnInit();
        return created;
    }

    private void SetListed(List<MgrBase> managers, bool on)
    {
        if (on)
            managers.Add(this);
        else
            managers.RemoveAll(manager => manager == this);
    }
}
