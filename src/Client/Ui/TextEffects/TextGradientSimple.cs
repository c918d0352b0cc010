using Engine.Scene;
using Engine.Text;
using Engine.Ui;

/// <summary>Colours each glyph with a two-colour gradient.</summary>
public class TextGradientSimple : StageBehaviour, IMeshEffect
{
    /// <summary>The colour at the top, or on the left of a horizontal gradient.</summary>
    public Color32 topColor = new(255, 255, 255);
    /// <summary>The colour at the bottom, or on the right of a horizontal gradient.</summary>
    public Color32 bottomColor = new(0, 0, 0);
    public bool isVertical = true;
    /// <summary>Whether the gradient multiplies the text colour instead of replacing it.</summary>
    public bool isMultiplyTextColor;

    private static readonly List<UiVertex> corners = [];

    public void AdjustMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        buffer.ReadTriangles(corners);
        buffer.Clear();
        // Two triangles per glyph: (top left, top right, bottom right) and (bottom right, bottom left, top left).
        for (int i = 0; i + 6 <= corners.Count; i += 6)
        {
            // An emoji keeps its own colours.
            if (corners[i].Uv3.X == 1)
                buffer.AddQuad([corners[i], corners[i + 1], corners[i + 2], corners[i + 4]]);
            else
                AddGlyph(buffer, corners[i], corners[i + 1], corners[i + 2], corners[i + 4]);
        }
    }

    protected override void OnEnabled() => SceneObject.Get<UiGraphic>()?.MarkVerticesDirty();

    protected override void OnDisabled() => SceneObject.Get<UiGraphic>()?.MarkVerticesDirty();

    protected virtual void AddGlyph(VertexBuffer buffer, UiVertex topLeft, UiVertex topRight, UiVertex bottomRight, UiVertex bottomLeft)
    {
        Paint(ref topLeft, topColor);
        Paint(ref topRight, isVertical ? topColor : bottomColor);
        Paint(ref bottomRight, bottomColor);
        Paint(ref bottomLeft, isVertical ? bottomColor : topColor);
        buffer.AddQuad([topLeft, topRight, bottomRight, bottomLeft]);
    }

    protected void Paint(ref UiVertex corner, Color32 color)
    {
        Color32 own = corner.Color;
        corner.Color = isMultiplyTextColor
            ? new Color32((byte)(own.R * color.R >> 8), (byte)(own.G * color.G >> 8), (byte)(own.B * color.B >> 8), own.A)
            : color with { A = own.A };
    }
}
