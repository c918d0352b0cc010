/*
 * Builds the panel as concentric rings of vertices, from the outermost inwards. AddRing appends
 * each ring with the same number of vertices, Join connects neighbouring rings with triangles, and
 * Fill closes the innermost one. The rings must be added in that order, since Join and Fill find
 * them by their position in the buffer. Colours are interpolated between rings, which gives the
 * soft outer edge and the soft change from border to fill.
 */
using Engine.Text;
using Engine.Ui;

namespace Desktop;

/// <summary>A rounded rectangle with anti-aliased edges and a vertical gradient.</summary>
public sealed class RoundedPanel : UiGraphic
{
    private const int StepsPerCorner = 8;

    public float Radius = 24;
    public Color Bottom = Color.White;
    /// <summary>The border width; 0 for no border.</summary>
    public float Border;
    public Color BorderColor = Color.White;

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        Rect area = Rectangle.Rect;
        if (area.Width <= 0 || area.Height <= 0)
            return;
        // Anti-aliasing: alpha fades from half a pixel inside the edge to half a pixel outside.
        float feather = 0.5f / (Canvas?.Scale ?? 1);
        bool hasBorder = Border > 0;
        AddRing(buffer, area, -feather, hasBorder, 0);
        AddRing(buffer, area, feather, hasBorder, 1);
        if (hasBorder)
        {
            // These two rings lie one pixel apart around the inner side of the border, so its
            // colour blends into the fill across that pixel.
            AddRing(buffer, area, Border - feather, isBorder: true, 1);
            AddRing(buffer, area, Border + feather, isBorder: false, 1);
        }

        // Four corners of nine vertices make 36 per ring. With a border the buffer holds 144, so
        // the strips start at 0, 36 and 72, and the fill starts at 108.
        int ring = buffer.Count / (hasBorder ? 4 : 2);
        for (int first = 0; first + ring < buffer.Count; first += ring)
            Join(buffer, first, ring);
        Fill(buffer, buffer.Count - ring, ring);
    }

    /// <summary>Adds the triangle strip between a ring of vertices and the next inner ring.</summary>
    private static void Join(VertexBuffer buffer, int first, int count)
    {
        for (int i = 0; i < count; i++)
        {
            // The last vertex connects back to the first, which closes the ring.
            int next = (i + 1) % count;
            buffer.AddTriangle(first + i, first + next, first + count + next);
            buffer.AddTriangle(first + count + next, first + count + i, first + i);
        }
    }

    /// <summary>
    /// A fan from one vertex is enough because the outline is convex.
    /// </summary>
    private static void Fill(VertexBuffer buffer, int first, int count)
    {
        for (int i = 1; i + 1 < count; i++)
            buffer.AddTriangle(first, first + i, first + i + 1);
    }

    /// <summary>Adds a ring of vertices along the outline, inset by the given distance.</summary>
    private void AddRing(VertexBuffer buffer, Rect area, float inset, bool isBorder, float opacity)
    {
        float radius = Math.Clamp(Radius, 0, Math.Min(area.Width, area.Height) / 2);
        Vector2 middle = new(area.X + area.Width / 2, area.Y + area.Height / 2);
        Vector2 toCorner = new(area.Width / 2 - radius, area.Height / 2 - radius);
        // Once the inset exceeds the radius, the arc shrinks to a point and the corner itself
        // moves inwards: radius 24 and inset 30 give an arc of 0 and a shift of 6.
        float shown = Math.Max(0, radius - inset), cut = Math.Max(0, inset - radius);
        for (int corner = 0; corner < 4; corner++)
        {
            // The signs follow the quadrant of the angle below: corner 0 is right and up, 1 left
            // and up, 2 left and down, 3 right and down.
            Vector2 side = new(corner is 0 or 3 ? 1 : -1, corner is 0 or 1 ? 1 : -1);
            for (int step = 0; step <= StepsPerCorner; step++)
            {
                var (sin, cos) = MathF.SinCos((corner + (float)step / StepsPerCorner) * MathF.PI / 2);
                Vector2 position = middle + side * Vector2.Max(toCorner - new Vector2(cut), Vector2.Zero) + new Vector2(cos, sin) * shown;
                // The gradient runs from Bottom at the lower edge to Color at the upper one. The
                // clamp is needed because the outermost ring lies slightly outside the area.
                Color color = isBorder ? BorderColor : Color.Lerp(Bottom, Color, Math.Clamp((position.Y - area.Y) / area.Height, 0, 1));
                color.A *= opacity;
                buffer.Add(new UiVertex { Position = new(position, 0), Color = color.To32() });
            }
        }
    }
}
