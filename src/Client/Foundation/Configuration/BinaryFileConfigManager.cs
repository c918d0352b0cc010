using Engine.Application;
using QUON.Common.Config;

/// <summary>Serves the records of "single_cfg.dat". Each record is deserialized once and shared by all callers.</summary>
public class BinaryFileConfigManager : IFileConfigManager
{
    public const string config_file_name = "single_cfg.dat";
    public const string config_file_name_version = "single_cfg_{0}.dat";

    private static readonly ConfigFile<IDataInfo> file = new(XmlDatabase.Instance, config_file_name);

    private readonly Dictionary<string, object> records = [];

    /// <summary>Loads a file in place of the current one and logs any error. Records that this manager has cached stay cached.</summary>
    public void Init(string path) => file.Load(path);

    public void Init(Stream stream) => file.Load(stream);

    /// <summary>Unloads the file and closes its stream.</summary>
    public void Clear() => file.Release();

    /// <summary>The shared record of that name; null when it is missing or not a <typeparamref name="T"/>. Errors are logged, not thrown.</summary>
    public T? GetEntityXmlByName<T>(string xmlName)
    {
        try
        {
            if (records.TryGetValue(xmlName, out object? cached))
                return cached is T typed ? typed : default;
            T? record = XmlDatabase.Instance.Get<T>(xmlName);
            if (record != null)
            {
                records.Add(xmlName, record);
                return record;
            }

            LeveledLog.Error("can not find config: " + xmlName);
        }
        catch (Exception e)
        {
            LeveledLog.Error(e.Message);
        }

        return default;
    }

    public byte[]? GetXMLBytes(string xmlName, out string? xmlType)
    {
        xmlType = null;
        try
        {
            byte[]? bytes = XmlDatabase.Instance.GetBytes(xmlName, out xmlType);
            if (bytes == null)
                LeveledLog.Error("can not find config: " + xmlName);
            return bytes;
        }
        catch (Exception e)
        {
            LeveledLog.Error(e.Message);
            return null;
        }
    }

    public List<string> GetAllXmls()
    {
        var names = new List<string>();
        XmlDatabase.Instance.GetAllXmls(names);
        return names;
    }
}
