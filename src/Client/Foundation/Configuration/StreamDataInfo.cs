namespace QUON.Common.Config;

/// <summary>A named record in a file.</summary>
public class StreamDataInfo(GroupMetaInfo groupMeta, int offset) : IDataInfo
{
    public int usedTimes { get; set; }

    public bool IsUsingStream => true;

    public T? Get<T>() => groupMeta.ReadRecord<T>(offset);

    public byte[]? GetBytes(out string? typeName) => groupMeta.ReadBytes(offset, out typeName);
}
