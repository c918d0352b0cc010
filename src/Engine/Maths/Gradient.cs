namespace Engine.Maths;

/// <summary>A colour over time, mixed between its keys.</summary>
public sealed class Gradient
{
    /// <summary>The colours and their times, in order of time.</summary>
    public List<(float Time, Color Color)> Keys { get; } = [];

    /// <summary>The colour at a time; white without keys.</summary>
    public Color At(float time)
    {
        if (Keys.Count == 0)
            return Color.White;
        if (!(time > Keys[0].Time))
            return Keys[0].Color;
        for (int i = 1; i < Keys.Count; i++)
        {
            var (end, color) = Keys[i];
            if (time > end)
                continue;
            var (start, before) = Keys[i - 1];
            return end > start ? Color.Lerp(before, color, (time - start) / (end - start)) : color;
        }

        return Keys[^1].Color;
    }
}
