/*
 * Resolves a string key to a row by binary search, and the row to a stream offset at which the
 * group reads the record. Integer lookups return at once without touching the stream.
 */
namespace QUON.Common.Config;

/// <summary>A sheet indexed by string key.</summary>
public sealed class KeySheetData(GroupMetaInfo groupMeta, int itemCount, string[] keys, int[] offsets) : ISheetInfo
{
    public bool IsUsingStream => true;

    public T? GetSheetItem<T>(int id) => default;

    public T? GetSheetItem<T>(string key)
    {
        // Ordinal order compares UTF-16 code units, so case counts and "Z" sorts before "a"; keys
        // stored in another order can be missed.
        int row = SheetSearch.IndexOf(keys, itemCount, key, StringComparer.Ordinal);
        return row < 0 ? default : groupMeta.ReadRecord<T>(offsets[row]);
    }

    public byte[]? GetSheetBytes(int id, out string? type)
    {
        type = null;
        return null;
    }

    public byte[]? GetSheetBytes(string key, out string? type)
    {
        type = null;
        int row = SheetSearch.IndexOf(keys, itemCount, key, StringComparer.Ordinal);
        return row < 0 ? null : groupMeta.ReadBytes(offsets[row], out type);
    }

    public int[] GetItemIds() => [];

    public string[] GetItemKeys() => keys;
}
