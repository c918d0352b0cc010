/// <summary>Named configuration records.</summary>
public interface IFileConfigManager
{
    void Init(string path);

    void Init(Stream stream);

    void Clear();

    T? GetEntityXmlByName<T>(string xmlName);

    /// <summary>
    /// The type name is nullable on its own, so check it separately from the bytes.
    /// </summary>
    byte[]? GetXMLBytes(string xmlName, out string? xmlType);

    List<string> GetAllXmls();
}
