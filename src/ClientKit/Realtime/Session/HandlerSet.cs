namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Distinct handlers in registration order. <see cref="All"/> is copy-on-write, so handlers may be added or removed during dispatch.</summary>
internal sealed class HandlerSet<T> where T : class
{
    public T[] All { get; private set; } = [];

    public int Count => All.Length;

    public bool Add(T handler)
    {
        if (IndexOf(handler) >= 0)
            return false;
        All = [.. All, handler];
        return true;
    }

    public bool Remove(T handler)
    {
        int index = IndexOf(handler);
        if (index < 0)
            return false;
        All = [.. All[..index], .. All[(index + 1)..]];
        return true;
    }

    public bool Contains(T handler) => IndexOf(handler) >= 0;

    private int IndexOf(T handler)
    {
        // A loop, because a lambda would allocate for every received frame.
        for (int i = 0; i < All.Length; i++)
        {
            if (ReferenceEquals(All[i], handler))
                return i;
        }

        return -1;
    }
}
