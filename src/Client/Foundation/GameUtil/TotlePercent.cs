namespace QUON.GameUtil;

/// <summary>Combines the progress of several named parts into a weighted average.</summary>
public class TotlePercent
{
    private readonly Dictionary<string, (float Weight, float Done)> parts = [];
    private float total;
    private float percent;
    private bool changed;

    /// <summary>Adds a part with the weight <paramref name="baseValue"/>. Does nothing when the key exists.</summary>
    public void Add(string key, float baseValue, float val = 0)
    {
        if (!parts.TryAdd(key, (baseValue, val)))
            return;
        total += baseValue;
        changed = true;
    }

    public void SetPercent(string key, float val)
    {
        if (!parts.TryGetValue(key, out (float Weight, float Done) part))
            return;
        parts[key] = part with { Done = val };
        changed = true;
    }

    public float GetTotlePercent()
    {
        if (!changed)
            return percent;
        float sum = 0;
        foreach ((float weight, float done) in parts.Values)
            sum += weight * done;
        percent = total == 0 ? 0 : sum / total;
        changed = false;
        return percent;
    }

    public void Clear()
    {
        parts.Clear();
        total = percent = 0;
        changed = false;
    }
}
