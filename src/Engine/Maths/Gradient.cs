namespace Engine.Maths;

/// <summary>A colour gradient, interpolated linearly between its keys.</summary>
public sealed class Gradient
{
    /// <summary>The colour keys. The caller must keep them sorted by time.</summary>
    public List<(float Time, Color Color)> Keys { get; } = [];

    /// <summary>Evaluates the gradient, clamping to the first and last key. A gradient without keys returns white.</summary>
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
