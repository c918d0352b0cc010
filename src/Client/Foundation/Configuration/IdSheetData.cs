/*
 * Finds a row by binary search over the ids, then has the group read the record at that row's
 * offset. The arrays are parallel: offsets[row] belongs to ids[row]. Records aren't cached, so a
 * hit moves the group's stream and reads again.
 */
namespace QUON.Common.Config;

/// <summary>A sheet indexed by integer id.</summary>
public sealed class IdSheetData(GroupMetaInfo groupMeta, int itemCount, int[] ids, int[] offsets) : ISheetInfo
{
    public bool IsUsingStream => true;

    public T? GetSheetItem<T>(int id)
    {
        int row = SheetSearch.IndexOf(ids, itemCount, id, Comparer<int>.Default);
        return row < 0 ? default : groupMeta.ReadRecord<T>(offsets[row]);
    }

    public T? GetSheetItem<T>(string key) => default;

    public byte[]? GetSheetBytes(int id, out string? type)
    {
        type = null;
        int row = SheetSearch.IndexOf(ids, itemCount, id, Comparer<int>.Default);
        // On a miss ReadBytes isn't called, so the type stays null.
        return row < 0 ? null : groupMeta.ReadBytes(offsets[row], out type);
    }

    public byte[]? GetSheetBytes(string key, out string? type)
    {
        type = null;
        return null;
    }

    public int[] GetItemIds() => ids;

    public string[] GetItemKeys() => [];
}
