using Engine.Application;

namespace Engine.Scene;

/// <summary>Objects in the order of their creation. Walk it by index: additions come behind, removals leave null.</summary>
internal sealed class CreationList<T> where T : EngineObject
{
    private readonly List<(int Id, T? Item)> entries = [];
    private int holes;

    public int Count => entries.Count;

    public T? this[int i] => entries[i].Item;

    public void Add(T item)
    {
        if (entries.Count == 0 || entries[^1].Id < item.InstanceId)
        {
            entries.Add((item.InstanceId, item));
            return;
        }

        // Something older comes in: it was part of a template.
        int place = IndexOf(item.InstanceId);
        if (place < 0)
        {
            entries.Insert(~place, (item.InstanceId, item));
        }
        else if (entries[place].Item is null)
        {
            entries[place] = (item.InstanceId, item);
            holes--;
        }
    }

    public void Remove(T item)
    {
        int place = IndexOf(item.InstanceId);
        if (place < 0 || entries[place].Item is null)
            return;
        entries[place] = (item.InstanceId, null);
        holes++;
    }

    /// <summary>Calls each once, whoever comes and goes meanwhile; newer ones wait for the next time. An error in one is logged.</summary>
    public void Visit<A>(A argument, Action<T, A> visit)
    {
        int newest = entries.Count == 0 ? 0 : entries[^1].Id;
        for (int i = 0; i < entries.Count && entries[i].Id <= newest; i++)
        {
            var (id, item) = entries[i];
            if (item is null)
                continue;
            try
            {
                visit(item, argument);
            }
            catch (Exception e)
            {
                Log.Exception(e, item);
            }

            // Older ones may have come in before it.
            if (entries[i].Id != id)
                i = IndexOf(id);
        }

        CloseHoles();
    }

    /// <summary>To be called when nobody walks the list.</summary>
    public void CloseHoles()
    {
        if (holes <= 16 || holes < entries.Count / 2)
            return;
        entries.RemoveAll(static entry => entry.Item is null);
        holes = 0;
    }

    private int IndexOf(int id)
    {
        int low = 0, high = entries.Count - 1;
        while (low <= high)
        {
            int middle = (low + high) >>> 1;
            int found = entries[middle].Id;
            if (found == id)
                return middle;
            if (found < id)
                low = middle + 1;
            else
                high = middle - 1;
        }

        return ~low;
    }
}
