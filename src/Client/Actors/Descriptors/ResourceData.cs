/// <summary>A table of resource keys by name, filled and read by the game code.</summary>
public class ResourceData
{
    public Dictionary<string, ResourceInfo> mDatas = [];

    /// <summary>Null for an unknown name.</summary>
    public ResourceInfo? GetData(string? name) => name is null ? null : mDatas.GetValueOrDefault(name);

    /// <summary>Adds or replaces an entry. An empty key or a null entry is ignored.</summary>
    public void AddData(string? key, ResourceInfo? data)
    {
        if (!string.IsNullOrEmpty(key) && data is not null)
            mDatas[key] = data;
    }

    public void Clear() => mDatas.Clear();
}

public class ResourceInfo
{
    public string mName = "";
    public string[]? mResources;
}
