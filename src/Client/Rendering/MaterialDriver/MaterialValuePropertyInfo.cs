using Engine.Scene;

/// <summary>A float material property that moves at a constant speed until it reaches a limit.</summary>
[Stored]
public sealed class MaterialValuePropertyInfo
{
    public string name = "";
    public float value;

    /// <summary>In units per second.</summary>
    public float speed;
    public bool enabled = true;
    public float minValue;
    public float maxValue = 1;

    /// <summary>False also for a value that lies outside its limits.</summary>
    public bool CanUpdate() => enabled && !string.IsNullOrEmpty(name) && minValue <= value && value <= maxValue;

    public void UpdateValue(float deltaTime)
    {
        float moved = value + speed * deltaTime;
        value = moved < minValue ? minValue : Math.Min(moved, maxValue);
    }
}
