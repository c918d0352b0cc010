/// <summary>A table of effect keys by name, filled and read by the game code.</summary>
public class ParticleData
{
    public Dictionary<string, ParticleResourceData> mEffectDatas = [];

    /// <summary>Null for an unknown name.</summary>
    public ParticleResourceData? GetData(string? name) => name is null ? null : mEffectDatas.GetValueOrDefault(name);

    /// <summary>Adds or replaces an entry. An empty key or a null entry is ignored.</summary>
    public void AddData(string? key, ParticleResourceData? data)
    {
        if (!string.IsNullOrEmpty(key) && data is not null)
            mEffectDatas[key] = data;
    }

    public void Clear() => mEffectDatas.Clear();
}

public class ParticleResourceData
{
    public string mName = "";
    public string[]? mParticleResources;
}
