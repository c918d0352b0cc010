using Engine.Application;
using QUON.Common.Config;

/// <summary>Serves the rows of "sheet_cfg.dat". Each row is deserialized once and shared by all callers.</summary>
public class BinarySheetConfigManager : ISheetConfigManager
{
    public const string config_file_name = "sheet_cfg.dat";
    public const string config_file_name_version = "sheet_cfg_{0}.dat";

    private static readonly ConfigFile<ISheetInfo> file = new(SheetDatabase.Instance, config_file_name);

    private readonly Dictionary<string, Dictionary<int, object>> rowsById = [];
    private readonly Dictionary<string, Dictionary<string, object>> rowsByKey = [];
    private readonly Lock lockObject = new();

    /// <summary>Loads a file in place of the current one and logs any error. Rows that this manager has cached stay cached.</summary>
    public void Init(string path) => file.Load(path);

    public void Init(Stream stream) => file.Load(stream);

    /// <summary>Unloads the file and closes its stream.</summary>
    public void Clear() => file.Release();

    public T? GetEntitySheetById<T>(int id, bool showErrorIfNotExist) => default;

    /// <summary>The shared row with that id; null when the id is negative, or the row is missing or not a <typeparamref name="T"/>.</summary>
    public T? GetEntitySheetById<T>(int id, string sheetName, bool showErrorIfNotExist)
    {
        if (id < 0)
            return default;
        try
        {
            if (TryGetCached(rowsById, sheetName, id, out object? cached))
                return cached is T typed ? typed : default;
            T? row = SheetDatabase.Instance.GetSheetItem<T>(sheetName, id);
            if (row != null)
                AddToCache(rowsById, sheetName, id, row);
            else
                LeveledLog.Normal($"Miss id : {id}  {typeof(T).FullName}");
            return row;
        }
        catch (Exception e)
        {
            LeveledLog.Normal(e.Message);
            return default;
        }
    }

    /// <summary>The shared row with that key; null when it is missing or not a <typeparamref name="T"/>.</summary>
    public T? GetEntitySheetById<T>(string id, string sheetName, bool showErrorIfNotExist)
    {
        if (string.IsNullOrEmpty(id))
            return default;
        try
        {
            lock (lockObject)
            {
                if (TryGetCached(rowsByKey, sheetName, id, out object? cached))
                    return cached is T typed ? typed : default;
                T? row = SheetDatabase.Instance.GetSheetItem<T>(sheetName, id);
                if (row != null)
                    AddToCache(rowsByKey, sheetName, id, row);
                return row;
            }
        }
        catch (Exception e)
        {
            LeveledLog.Normal(e.Message);
            return default;
        }
    }

    public byte[]? GetSheetBytes(int id, string sheetName, out string? xmlType, bool showErrorIfNotExist)
    {
        xmlType = null;
        if (id < 0)
            return null;
        try
        {
            return SheetDatabase.Instance.GetSheetByte(sheetName, id, out xmlType);
        }
        catch (Exception e)
        {
            LeveledLog.Normal(e.Message);
            return null;
        }
    }

    public byte[]? GetSheetBytes(string id, string sheetName, out string? xmlType, bool showErrorIfNotExist)
    {
        xmlType = null;
        if (string.IsNullOrEmpty(id))
            return null;
        try
        {
            return SheetDatabase.Instance.GetSheetByte(sheetName, id, out xmlType);
        }
        catch (Exception e)
        {
            LeveledLog.Normal(e.Message);
            return null;
        }
    }

    private static bool TryGetCached<K>(Dictionary<string, Dictionary<K, object>> sheets, string sheet, K id, out object? row) where K : notnull
    {
        row = null;
        return sheets.TryGetValue(sheet, out Dictionary<K, object>? rows) && rows.TryGetValue(id, out row);
    }

    private static void AddToCache<K>(Dictionary<string, Dictionary<K, object>> sheets, string sheet, K id, object row) where K : notnull
    {
        if (!sheets.TryGetValue(sheet, out Dictionary<K, object>? rows))
            sheets.Add(sheet, rows = []);
        rows.Add(id, row);
    }
}
