/// <summary>Configuration tables.</summary>
public interface ISheetConfigManager
{
    void Init(string path);

    void Init(Stream stream);

    void Clear();

    /// <summary>Always returns default: this overload has no sheet name.</summary>
    T? GetEntitySheetById<T>(int id, bool showErrorIfNotExist);

    T? GetEntitySheetById<T>(int id, string sheetName, bool showErrorIfNotExist);

    /// <summary>
    /// Sheets are indexed by either integer or string, so choose the overload by the sheet's kind:
    /// "12" and 12 are different keys.
    /// </summary>
    T? GetEntitySheetById<T>(string id, string sheetName, bool showErrorIfNotExist);

    /// <summary>
    /// The type name can be null on its own, so don't infer it from the bytes.
    /// </summary>
    byte[]? GetSheetBytes(int id, string sheetName, out string? xmlType, bool showErrorIfNotExist);

    byte[]? GetSheetBytes(string id, string sheetName, out string? xmlType, bool showErrorIfNotExist);
}
