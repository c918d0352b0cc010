namespace QUON.Common.Config;

/// <summary>A table of rows that are read when they are asked for, by number or by key. Asked the other way it holds nothing.</summary>
public interface ISheetInfo
{
    T? GetSheetItem<T>(int id);

    T? GetSheetItem<T>(string key);

    byte[]? GetSheetBytes(int id, out string? type);

    byte[]? GetSheetBytes(string key, out string? type);

    bool IsUsingStream { get; }

    /// <summary>The sheet's own array, rising: not to be changed.</summary>
    int[] GetItemIds();

    /// <summary>The sheet's own array, rising by their letters' numbers: not to be changed.</summary>
    string[] GetItemKeys();
}
