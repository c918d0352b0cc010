namespace Engine.Application;

/// <summary>The objects registered with <see cref="Updates"/>, in registration order.</summary>
internal sealed class UpdateList
{
    private readonly List<IManagedUpdate?> entries = [];
    private readonly Dictionary<IManagedUpdate, int> indices = new(ReferenceEqualityComparer.Instance);
    private int holes;

    public void Add(IManagedUpdate u)
    {
        if (indices.TryAdd(u, entries.Count))
            entries.Add(u);
    }

    public void Remove(IManagedUpdate u)
    {
        if (!indices.Remove(u, out int index))
            return;
        entries[index] = null;
        holes++;
    }

    public void Run()
    {
        int count = entries.Count;
        for (int i = 0; i < count; i++)
        {
            try
            {
                entries[i]?.ManagedUpdate();
            }
            catch (Exception e)
            {
                Log.Exception(e, entries[i]);
            }
        }

        if (holes > entries.Count / 2)
            Compact();
    }

    private void Compact()
    {
        entries.RemoveAll(static entry => entry == null);
        for (int i = 0; i < entries.Count; i++)
            indices[entries[i]!] = i;
        holes = 0;
    }
}
