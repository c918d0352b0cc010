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
        for (int i = start; i < end; i++)
        {
            CharacterPlace character = generator.Characters[i];
            if (character.Width > 0 && point.X < character.Cursor.X + character.Width / 2)
                return i;
        }

        bool hasNext = line + 1 < generator.Lines.Count;
        return hasNext && end > start ? CaretMovement.Previous(text, end) : end;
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
        return new(Left(generator, line, index) - width / 2, place.Top - place.Size * 1.08f, width, place.Size * 1.12f);
    }

    private static int LineOf(TextGenerator generator, int index)
    {
        int line = 0;
        while (line + 1 < generator.Lines.Count && generator.Lines[line + 1].Start <= index)
            line++;
        return line;
    }

    /// <summary>The left edge of a character; past the last character, the end of the line.</summary>
    private static float Left(TextGenerator generator, int line, int index)
    {
        int start = generator.Lines[line].Start;
        if (index < generator.Characters.Count)
            return generator.Characters[index].Cursor.X;
        return index == start ? generator.Lines[line].Left : generator.Characters[index - 1].Cursor.X + generator.Characters[index - 1].Width;
    }

    private void AddSpan(VertexBuffer buffer, TextGenerator generator, int from, int to, bool underline)
    {
        for (int line = 0; line < generator.Lines.Count; line++)
        {
            LineMetrics place = generator.Lines[line];
            int end = line + 1 < generator.Lines.Count ? generator.Lines[line + 1].Start : generator.Characters.Count;
            int first = Math.Max(from, place.Start), last = Math.Min(to, end);
            if (first >= last)
                continue;
            CharacterPlace final = generator.Characters[last - 1];
            float left = generator.Characters[first].Cursor.X, right = final.Cursor.X + Math.Max(final.Width, last < to ? place.Size / 4 : 0);
            Rect area = underline
                ? new(left, place.Top - place.Size * 1.1f, right - left, Math.Max(1, place.Size / 16))
                : new(left, place.Top - place.Size * 1.1f, right - left, place.Size * 1.2f);
            buffer.AddArea(area, new(0, 0, 1, 1), (underline ? label!.Color : selected).To32());
        }
    }
}
