namespace QUON.Common.Config;

/// <summary>A table whose rows are read on demand, by either integer id or string key. Lookups of the other kind find nothing.</summary>
public interface ISheetInfo
{
    T? GetSheetItem<T>(int id);

    T? GetSheetItem<T>(string key);

    byte[]? GetSheetBytes(int id, out string? type);

    byte[]? GetSheetBytes(string key, out string? type);

    bool IsUsingStream { get; }

    /// <summary>The ids in ascending order. This is the sheet's internal array: don't modify it.</summary>
    int[] GetItemIds();

    /// <summary>The keys in ordinal order. This is the sheet's internal array: don't modify it.</summary>
    string[] GetItemKeys();
}
