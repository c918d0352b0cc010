using Engine.Application;
using Engine.Graphics;
using Engine.Text;

namespace Outpost;

/// <summary>A rounded rectangle with a border and a vertical gradient.</summary>
public sealed class Box : UiGraphic
{
    private const int DiscSize = 64;

    private static Texture? disc;

    [Stored] private float round = Look.Round, edgeWidth;
    [Stored] private Color? foot;
    [Stored] private Color edge;

    /// <summary>The corner radius.</summary>
    public float Round { get => round; set => Change(ref round, value); }

    /// <summary>The colour at the bottom; null for no gradient.</summary>
    public Color? Foot { get => foot; set => Change(ref foot, value); }

    /// <summary>The border colour.</summary>
    public Color Edge { get => edge; set => Change(ref edge, value); }

    /// <summary>The border width; 0 for no border.</summary>
    public float EdgeWidth { get => edgeWidth; set => Change(ref edgeWidth, value); }

    /// <summary>A white disc whose quarters are the corners. All boxes share it, so they batch into one draw call.</summary>
    public override Texture MainTexture => disc.OrNull() ?? (disc = MakeDisc());

    static Box() => App.Ended += static () => disc = null;

    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        Rect area = Rectangle.Rect;
        if (edgeWidth > 0)
            AddArea(buffer, area, area, round, edge, edge);
        Rect inner = new(area.X + edgeWidth, area.Y + edgeWidth, area.Width - 2 * edgeWidth, area.Height - 2 * edgeWidth);
        AddArea(buffer, inner, area, round - edgeWidth, Color, foot ?? Color);
    }

    /// <summary>Adds nine quads: corners, sides and the middle.</summary>
    private static void AddArea(VertexBuffer buffer, Rect area, Rect whole, float round, Color head, Color foot)
    {
        // In a tiny window the margins take all the room.
        if (area.Width <= 0 || area.Height <= 0)
            return;
        float corner = Math.Clamp(round, 0, Math.Min(area.Width, area.Height) / 2);
        ReadOnlySpan<float> x = [area.X, area.X + corner, area.X + area.Width - corner, area.X + area.Width];
        ReadOnlySpan<float> y = [area.Y, area.Y + corner, area.Y + area.Height - corner, area.Y + area.Height];
        ReadOnlySpan<float> uv = [0, 0.5f, 0.5f, 1];
        int first = buffer.Count;
        for (int row = 0; row < 4; row++)
        {
            Color32 color = Color.Lerp(foot, head, (y[row] - whole.Y) / whole.Height).To32();
            for (int column = 0; column < 4; column++)
                buffer.Add(new UiVertex { Position = new(x[column], y[row], 0), Normal = -Vector3.UnitZ, Color = color, Uv0 = new(uv[column], uv[row]) });
        }

        for (int row = 0; row < 3; row++)
        {
            for (int column = 0; column < 3; column++)
            {
                int at = first + row * 4 + column;
                buffer.AddTriangle(at + 4, at + 5, at + 1);
                buffer.AddTriangle(at + 1, at, at + 4);
            }
        }
    }

    private static Texture MakeDisc()
    {
        var pixels = new Color32[DiscSize * DiscSize];
        for (int i = 0; i < pixels.Length; i++)
        {
            var fromMiddle = new Vector2(i % DiscSize, i / DiscSize) - new Vector2((DiscSize - 1) / 2f);
            float cover = Math.Clamp(DiscSize / 2f - fromMiddle.Length(), 0, 1);
            pixels[i] = new Color(1, 1, 1, cover).To32();
        }

        var texture = new Texture(DiscSize, DiscSize) { Name = "disc" };
        texture.Write(pixels);
        return texture;
    }

    private void Change<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value))
            return;
        member = value;
        MarkVerticesDirty();
    }
}
