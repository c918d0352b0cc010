using Engine.Application;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>Draws the caret and the selection of a text field.</summary>
internal sealed class CaretGraphic : UiGraphic
{
    private const double BlinkTime = 0.5;

    private static readonly Color selected = new(0.3f, 0.55f, 1, 0.4f);

    private TextField? field;
    private Label? label;
    private double start;
    private bool isOn;

    public static CaretGraphic Create(TextField field, Label label)
    {
        var caretGraphic = new SceneObject("Cursor", label.Transform) { Layer = label.SceneObject.Layer }.Add<CaretGraphic>();
        (caretGraphic.field, caretGraphic.label) = (field, label);
        caretGraphic.TakesPointer = false;
        caretGraphic.Rectangle.AnchorMin = default;
        caretGraphic.Rectangle.AnchorMax = Vector2.One;
        caretGraphic.Rectangle.Pivot = label.Rectangle.Pivot;
        caretGraphic.Rectangle.SizeDifference = default;
        return caretGraphic;
    }

    /// <summary>The caret index nearest to a point in the label's local space.</summary>
    public static int IndexAt(TextGenerator generator, string text, Vector2 point)
    {
        int line = 0;
        while (line + 1 < generator.Lines.Count && point.Y < generator.Lines[line + 1].Top)
            line++;
        int start = generator.Lines.Count == 0 ? 0 : generator.Lines[line].Start;
        int end = line + 1 < generator.Lines.Count ? generator.Lines[line + 1].Start : generator.Characters.Count;
        bool hasNext = line + 1 < generator.Lines.Count;
        int last = hasNext && end > start ? CaretMovement.Previous(text, end) : end;
        int nearest = -1;
        float distance = float.PositiveInfinity;
        for (int i = start; i < end; i++)
        {
            CharacterPlace character = generator.Characters[i];
            float left = character.Cursor.X, beside = Math.Max(left - point.X, point.X - left - character.Width);
            if (character.Width > 0 && beside < distance)
                (nearest, distance) = (i, beside);
        }

        if (nearest < 0)
            return last;
        CharacterPlace found = generator.Characters[nearest];
        bool isInFirstHalf = point.X < found.Cursor.X + found.Width / 2 != found.IsRightToLeft;
        return isInFirstHalf ? CaretMovement.Within(text, nearest) : Math.Min(last, CaretMovement.After(text, nearest + 1));
    }

    /// <summary>Restarts the blink cycle, so that the caret is visible right after each keystroke.</summary>
    public void Restart()
    {
        start = Time.UnscaledNow;
        MarkVerticesDirty();
    }

    /// <inheritdoc/>
    protected override void OnFrame()
    {
        // Cloned along with a field that was being edited; the cloned field creates its own.
        if (field is null)
        {
            Destroy(SceneObject);
            return;
        }

        bool on = (Time.UnscaledNow - start) % (BlinkTime * 2) < BlinkTime;
        if (on == isOn)
            return;
        isOn = on;
        MarkVerticesDirty();
    }

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        if (field == null || label == null || !field.IsEditing)
            return;
        TextGenerator generator = label.Generator;
        var (from, to, caret, composed) = field.VisibleSelection();
        if (composed > 0)
            AddSpan(buffer, generator, from, from + composed, underline: true);
        else if (from < to)
            AddSpan(buffer, generator, from, to, underline: false);
        if ((Time.UnscaledNow - start) % (BlinkTime * 2) < BlinkTime && FindCaret(label, caret) is { } cursor)
            buffer.AddArea(cursor, new(0, 0, 1, 1), label.Color.To32());
    }

    /// <summary>The rectangle of the caret before a character, in the label's local space; null if that character isn't visible.</summary>
    public static Rect? FindCaret(Label label, int index)
    {
        TextGenerator generator = label.Generator;
        if (index < 0 || index > generator.Characters.Count || generator.Lines.Count == 0)
            return null;
        int line = LineOf(generator, index);
        float width = Math.Max(1 / (label.Canvas?.Scale ?? 1), label.FontSize / 16f);
        LineMetrics place = generator.Lines[line];
        // White space at a line's end can reach out of the label, but the caret must stay in sight.
        Rect area = label.Rectangle.Rect;
        float x = Math.Max(area.X, Math.Min(Edge(generator, line, index), area.X + area.Width));
        return new(x - width / 2, place.Top - place.Size * 1.08f, width, place.Size * 1.12f);
    }

    private static int LineOf(TextGenerator generator, int index)
    {
        int line = 0;
        while (line + 1 < generator.Lines.Count && generator.Lines[line + 1].Start <= index)
            line++;
        return line;
    }

    /// <summary>Where the text before the index ends: the edge of the character at the index or, past the last one, of that one.</summary>
    private static float Edge(TextGenerator generator, int line, int index)
    {
        if (index < generator.Characters.Count)
            return Start(generator.Characters[index]);
        return index == generator.Lines[line].Start ? generator.Lines[line].Left : End(generator.Characters[index - 1]);
    }

    private static float Start(in CharacterPlace character) => character.Cursor.X + (character.IsRightToLeft ? character.Width : 0);

    private static float End(in CharacterPlace character) => character.Cursor.X + (character.IsRightToLeft ? 0 : character.Width);

    private static bool IsBeside(in CharacterPlace former, in CharacterPlace next) =>
        next.IsRightToLeft == former.IsRightToLeft && MathF.Abs(Start(next) - End(former)) < 0.01f;

    private void AddSpan(VertexBuffer buffer, TextGenerator generator, int from, int to, bool underline)
    {
        for (int line = 0; line < generator.Lines.Count; line++)
        {
            int end = line + 1 < generator.Lines.Count ? generator.Lines[line + 1].Start : generator.Characters.Count;
            int first = Math.Max(from, generator.Lines[line].Start), last = Math.Min(to, end);
            // One area for each piece, since text of the other direction may lie between them.
            while (first < last)
            {
                int next = first + 1;
                while (next < last && IsBeside(generator.Characters[next - 1], generator.Characters[next]))
                    next++;
                AddArea(buffer, generator.Lines[line], generator.Characters[first], generator.Characters[next - 1], goesOn: next == last && last < to, underline);
                first = next;
            }
        }
    }

    private void AddArea(VertexBuffer buffer, in LineMetrics line, in CharacterPlace first, in CharacterPlace final, bool goesOn, bool underline)
    {
        float start = Start(first), end = End(final);
        // A selected line break shows as a short piece.
        float extra = goesOn ? Math.Max(0, line.Size / 4 - final.Width) : 0;
        end += final.IsRightToLeft ? -extra : extra;
        float left = Math.Min(start, end), width = Math.Abs(end - start);
        Rect area = underline
            ? new(left, line.Top - line.Size * 1.1f, width, Math.Max(1, line.Size / 16))
            : new(left, line.Top - line.Size * 1.1f, width, line.Size * 1.2f);
        buffer.AddArea(area, new(0, 0, 1, 1), (underline ? label!.Color : selected).To32());
    }
}
