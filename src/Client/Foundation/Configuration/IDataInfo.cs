namespace QUON.Common.Config;

/// <summary>A named record that is read when it is asked for.</summary>
public interface IDataInfo
{
    /// <summary>How often it was read.</summary>
    int usedTimes { get; set; }

    T? Get<T>();

    byte[]? GetBytes(out string? typeName);

    bool IsUsingStream { get; }
}
