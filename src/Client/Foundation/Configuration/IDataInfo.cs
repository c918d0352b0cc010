namespace QUON.Common.Config;

/// <summary>A named record that is deserialized on demand.</summary>
public interface IDataInfo
{
    /// <summary>How many times the record was looked up.</summary>
    int usedTimes { get; set; }

    T? Get<T>();

    byte[]? GetBytes(out string? typeName);

    bool IsUsingStream { get; }
}
