namespace Engine.Application;

/// <summary>Per-frame callbacks for objects that are not components. Main thread only.</summary>
public static class Updates
{
    /// <summary>Registers an object; adding it twice has no effect. If added during the update pass, it is first called in the next frame.</summary>
    public static void Add(IManagedUpdate u)
    {
        ArgumentNullException.ThrowIfNull(u);
        Module<UpdateList>.Current.Add(u);
    }

    /// <summary>Unregisters an object. It is not called again, even in the current update pass.</summary>
    public static void Remove(IManagedUpdate u)
    {
        ArgumentNullException.ThrowIfNull(u);
        Module<UpdateList>.Current.Remove(u);
    }
}
