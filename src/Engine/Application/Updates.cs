namespace Engine.Application;

/// <summary>Calls plain objects once a frame.</summary>
public static class Updates
{
    /// <summary>Begins the calls, from the next frame on when made during them.</summary>
    public static void Add(IManagedUpdate u)
    {
        ArgumentNullException.ThrowIfNull(u);
        Module<UpdateList>.Current.Add(u);
    }

    /// <summary>Ends them at once.</summary>
    public static void Remove(IManagedUpdate u)
    {
        ArgumentNullException.ThrowIfNull(u);
        Module<UpdateList>.Current.Remove(u);
    }
}
