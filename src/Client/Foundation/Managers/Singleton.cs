using Engine.Application;

/// <summary>A manager of which there is one: made on first use, then called in every frame.</summary>
public abstract class Singleton<T> : MgrBase where T : Singleton<T>, new()
{
    private static T? current;

    static Singleton() => App.Ended += static () => current = null;

    public static T instance => GetInstance();

    public static T Instance => GetInstance();

    public static T GetInstance() => current ?? Create();

    /// <summary>Whether the manager exists; never makes it.</summary>
    public static bool CheckInstance() => current != null;

    /// <summary>Whether the manager is called in every frame.</summary>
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

    /// <summary>Each true adds one call late in every frame, false ends them all.</summary>
    public bool lateUpdateEnable
    {
        set => Enter(s_LateUpdateMgrList, value);
    }

    /// <summary>Each true adds one call per change of the focus, false ends them all.</summary>
    internal bool focusEnable
    {
        set => Enter(s_FocusMgrList, value);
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

    private void Enter(List<MgrBase> managers, bool on)
    {
        if (on)
            managers.Add(this);
        else
            managers.RemoveAll(manager => manager == this);
    }
}
