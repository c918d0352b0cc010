using Engine.Text;
using Engine.Ui;

/// <summary>Colours each glyph with a multi-stop gradient, by splitting its quad into strips.</summary>
public sealed class TextGradientMultiply : TextGradientSimple
{
    /// <summary>Runs from top to bottom, or from left to right if the effect isn't vertical.</summary>
    public Gradient gradientColor = new();

    protected override void AddGlyph(VertexBuffer buffer, UiVertex topLeft, UiVertex topRight, UiVertex bottomRight, UiVertex bottomLeft)
    {
        List<(float Time, Color Color)> keys = gradientColor.Keys;
        if (keys.Count < 2)
            return;
        // Each pair is an edge across the gradient's direction: horizontal for a vertical gradient, and vice versa.
        (UiVertex A, UiVertex B) start = isVertical ? (topLeft, topRight) : (topLeft, bottomLeft);
        (UiVertex A, UiVertex B) end = isVertical ? (bottomLeft, bottomRight) : (topRight, bottomRight);
        (UiVertex A, UiVertex B) before = start;
        Paint(ref before, 0);
        for (int i = 1; i < keys.Count; i++)
        {
            (UiVertex A, UiVertex B) next = i == keys.Count - 1 ? end : (Between(start.A, end.A, keys[i].Time), Between(start.B, end.B, keys[i].Time));
            Paint(ref next, i);
            if (isVertical)
                buffer.AddQuad([before.A, before.B, next.B, next.A]);
            else
                buffer.AddQuad([before.A, next.A, next.B, before.B]);
            before = next;
        }
    }

    private UiVertex Between(in UiVertex a, in UiVertex b, float time)
    {
        time = Math.Clamp(time, 0, 1);
        return new UiVertex
        {
            Position = Vector3.Lerp(a.Position, b.Position, time),
            Normal = Vector3.Lerp(a.Normal, b.Normal, time),
            Tangent = Vector4.Lerp(a.Tangent, b.Tangent, time),
            Color = isMultiplyTextColor ? Color.Lerp(a.Color, b.Color, time).To32() : a.Color,
            Uv0 = Vector2.Lerp(a.Uv0, b.Uv0, time),
            Uv1 = Vector2.Lerp(a.Uv1, b.Uv1, time),
        };
    }

    private void Paint(ref (UiVertex A, UiVertex B) edge, int key)
    {
        Color32 color = gradientColor.Keys[key].Color.To32();
        Paint(ref edge.A, color);
        Paint(ref edge.B, color);
    }
}
