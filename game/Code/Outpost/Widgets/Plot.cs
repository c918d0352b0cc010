using Engine.Text;

namespace Outpost;

/// <summary>Draws a formula of x as a line.</summary>
public sealed class Plot : UiGraphic
{
    private const int Steps = 200;
    private const float Thickness = 5;

    private readonly ReversePolish formula = new();
    private readonly float[] values = new float[Steps + 1];
    private double x;

    public Plot() => formula.variableGetterFunction = name => name == "x" ? x : double.NaN;

    /// <summary>Plots a formula. Returns the error message, or null on success.</summary>
    public string? Show(string text)
    {
        try
        {
            formula.SetStatement(text);
            for (int i = 0; i <= Steps; i++)
            {
                x = i / (double)Steps;
                values[i] = (float)formula.Calculate();
            }
        }
        catch (Exception e)
        {
            return e.Message;
        }

        MarkVerticesDirty();
        return null;
    }

    protected override void BuildMesh(VertexBuffer buffer)
    {
        Rect area = Rectangle.Rect;
        AddLine(buffer, Point(area, 0, 0), Point(area, 1, 0), Look.CardEdge);
        AddLine(buffer, Point(area, 0, 1), Point(area, 1, 1), Look.CardEdge);
        for (int i = 0; i < Steps; i++)
            AddLine(buffer, Point(area, i / (float)Steps, values[i]), Point(area, (i + 1) / (float)Steps, values[i + 1]), Look.Gold);
    }

    private static Vector2 Point(Rect area, float x, float y) =>
        new(area.X + x * area.Width, area.Y + area.Height * (0.1f + 0.8f * Math.Clamp(float.IsNaN(y) ? 0 : y, -0.12f, 1.12f)));

    private static void AddLine(VertexBuffer buffer, Vector2 from, Vector2 to, Color color)
    {
        Vector2 along = Vector2.Normalize(to - from) * (Thickness / 2), across = new(-along.Y, along.X);
        var corner = new UiVertex { Normal = -Vector3.UnitZ, Color = color.To32() };
        buffer.AddQuad([
            corner with { Position = new(from - along + across, 0) }, corner with { Position = new(to + along + across, 0) },
            corner with { Position = new(to + along - across, 0) }, corner with { Position = new(from - along - across, 0) },
        ]);
    }
}
