using Engine.Application;

namespace QUON.Common.Config;

/// <summary>The named records of all loaded files.</summary>
public sealed class XmlDatabase : GroupDatabase<IDataInfo>
{
    private const int MinEntrySize = sizeof(ushort) + sizeof(int);

    private XmlDatabase() { }

    static XmlDatabase() => App.Ended += Instance.Reset;

    public static XmlDatabase Instance { get; } = new();

    /// <summary>Deserializes a record on each call; null when it is missing or not a <typeparamref name="T"/>.</summary>
    public T? Get<T>(string? xmlName) => Find(xmlName) is { } info ? info.Get<T>() : default;

    public byte[]? GetBytes(string? xmlName, out string? typeName)
    {
        typeName = null;
        return Find(xmlName)?.GetBytes(out typeName);
    }

    /// <summary>Appends the names of all records, in no particular order.</summary>
    public void GetAllXmls(List<string>? xmls) => xmls?.AddRange(items.Keys);

    private protected override void ReadIndex(GroupMetaInfo group, Stream stream, Span<byte> buffer)
    {
        int count = DatabaseStreamReader.CheckCount(stream, DatabaseStreamReader.ReadUShort(stream), MinEntrySize);
        string?[] names = BeginItems(group, count);
        for (int i = 0; i < count; i++)
        {
            string name = DatabaseStreamReader.ReadName(stream, buffer);
            int offset = DatabaseStreamReader.ReadInt(stream);
            if (items.TryAdd(name, new StreamDataInfo(group, offset)))
                names[i] = name;
            else
                LeveledLog.Error($"Xml '{name}' is already existed !");
        }
    }

    private IDataInfo? Find(string? name)
    {
        if (string.IsNullOrEmpty(name) || !items.TryGetValue(name, out IDataInfo? info))
            return null;
        info.usedTimes++;
        return info;
    }
}
