using Engine.Application;

namespace Engine.Scene;

/// <summary>Engine objects sorted by creation order. Safe to modify while iterating by index: removal leaves a null slot.</summary>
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

        // An older object is entering the list, for example from a template: insert it in order.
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

    /// <summary>Visits each item once, even if the list changes meanwhile; items created during the pass are skipped. Exceptions are logged.</summary>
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

            // The callback may have inserted older items before this one.
            if (entries[i].Id != id)
                i = IndexOf(id);
        }

        Compact();
    }

    /// <summary>Compacts the list once enough slots are empty. Must not be called during an iteration.</summary>
    public void Compact()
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
