using Engine.Application;
using Engine.Text;

namespace Engine.Ui;

/// <summary>The visible part of a text field's text. Only this part and the adjacent paragraphs are laid out, so long texts stay fast.</summary>
internal sealed class TextViewport
{
    // In ems per code unit; only rows of emojis with very many parts are narrower.
    private const float MinGlyphWidth = 0.1f;

    private string text = "";
    private TextSettings settings;
    private Vector2 size;
    private bool wraps;

    /// <summary>The index at which the visible part begins.</summary>
    public int Start { get; set; }

    /// <summary>The index at which the visible part ends; for wrapped text an upper bound, so the last characters may be cut off.</summary>
    public int End { get; private set; }

    private int LineCount => Math.Max(1, (int)((size.Y / Math.Max(1, settings.Size) - 1) / TextLayout.LineHeight + 1.001f));

    private int MaxCharacters => (int)(Math.Max(0, size.X) / (Math.Max(1, settings.Size) * MinGlyphWidth)) + 8;

    private static TextLayout Layout => Module<FontLibrary>.Current.Layout;

    /// <summary>Sets the text and scrolls as little as needed to show the given index; -1 keeps the scroll position.</summary>
    public void Show(string text, int place, Label label, bool wraps)
    {
        this.text = text;
        this.wraps = wraps;
        settings = label.Settings();
        size = label.Rectangle.Size;
        Start = CaretMovement.Within(text, Start);
        if (wraps)
            ShowLine(place);
        else
            ShowCharacter(place);
    }

    /// <summary>Whether the label still has the size and font for which the visible part was computed.</summary>
    public bool Fits(Label label) =>
        label.Rectangle.Size == size && label.FontSize == settings.Size && label.Style == settings.Style && ReferenceEquals(label.Font, settings.Font);

    /// <summary>Scrolls wrapped text by a number of lines; negative scrolls up.</summary>
    public void Scroll(int lines)
    {
        for (; lines < 0 && Start > 0; lines++)
            Start = LineStart(Start - 1);
        for (; lines > 0; lines--)
        {
            int next = LineEnd(Start);
            if (next >= text.Length && (text.Length == 0 || text[^1] != '\n') || LastStart() <= Start)
                break;
            Start = next;
        }

        FindEnd();
    }

    /// <summary>The start of the line that contains the index.</summary>
    public int LineStart(int index)
    {
        if (!wraps)
            return 0;
        int paragraph = BreakParagraph(index);
        int start = paragraph;
        foreach (ref readonly TextLine line in Layout.Lines)
        {
            if (paragraph + line.Start <= index)
                start = paragraph + line.Start;
        }

        return start;
    }

    /// <summary>The start of the line after the one that contains the index, or the end of the text.</summary>
    public int LineEnd(int index)
    {
        if (!wraps)
            return text.Length;
        int paragraph = BreakParagraph(index);
        foreach (ref readonly TextLine line in Layout.Lines)
        {
            if (paragraph + line.End > index)
                return paragraph + line.End;
        }

        return text.Length;
    }

    /// <summary>The last caret position in the index's line; the position after a line break already belongs to the next line.</summary>
    public int LastInLine(int index)
    {
        int end = LineEnd(index);
        return end > index && (end < text.Length || text[end - 1] == '\n') ? CaretMovement.Previous(text, end) : end;
    }

    /// <summary>The horizontal place of the caret before a character.</summary>
    public float Across(int index) => CaretAt(index - BreakParagraph(index));

    /// <summary>The caret index in a line that is nearest to a horizontal place.</summary>
    public int At(int lineStart, float across)
    {
        int end = LastInLine(lineStart), paragraph = BreakParagraph(lineStart), nearest = lineStart;
        for (int i = lineStart; i < end;)
        {
            i = CaretMovement.Next(text, i);
            if (MathF.Abs(CaretAt(i - paragraph) - across) < MathF.Abs(CaretAt(nearest - paragraph) - across))
                nearest = i;
        }

        return nearest;
    }

    /// <summary>Where the caret is drawn before a character of the paragraph that was laid out last, or behind its end.</summary>
    private float CaretAt(int place)
    {
        float width = 0;
        foreach (ref readonly TextLine line in Layout.Lines)
            width = line.Start <= place ? line.Width : width;
        float left = (int)settings.Anchor % 3 * 0.5f * (size.X - width);
        if (Layout.Units.Length == 0)
            return left;
        bool isBehind = place == Layout.Units.Length;
        ref readonly TextUnit unit = ref Layout.Units[isBehind ? place - 1 : place];
        return left + unit.Left + (unit.IsRightToLeft == isBehind ? 0 : unit.Width);
    }

    /// <summary>Lays out the paragraph that contains the index and returns the paragraph's start.</summary>
    private int BreakParagraph(int index)
    {
        int start = index == 0 ? 0 : text.LastIndexOf('\n', index - 1) + 1;
        int end = text.IndexOf('\n', index);
        Layout.Break(text[start..(end < 0 ? text.Length : end + 1)], settings, size.X);
        return start;
    }

    private void ShowLine(int place)
    {
        if (Start > 0)
            Start = Math.Min(LineStart(Start), LastStart());
        if (place >= 0)
        {
            int line = LineStart(place);
            if (line < Start)
                Start = line;
            int highest = Back(line, LineCount - 1);
            if (highest > Start)
                Start = highest;
        }

        FindEnd();
        // Cut off from the text before it, a paragraph can take more lines: see ShowCharacter.
        while (place > Start && LineInView(place) >= LineCount && LineEnd(Start) is var next && next > Start && next <= place)
        {
            Start = next;
            FindEnd();
        }
    }

    private int LineInView(int index)
    {
        Layout.Break(text[Start..End], settings, size.X);
        int line = -1;
        foreach (ref readonly TextLine shown in Layout.Lines)
            line += Start + shown.Start <= index ? 1 : 0;
        return line;
    }

    /// <summary>The value of <see cref="Start"/> when scrolled to the bottom.</summary>
    private int LastStart() => Back(LineStart(text.Length), LineCount - 1);

    private int Back(int line, int count)
    {
        while (count > 0 && line > 0)
        {
            // One layout per paragraph, not per line: a paragraph can be very long.
            int paragraph = BreakParagraph(line - 1);
            for (int i = Layout.Lines.Length - 1; i >= 0 && count > 0; i--)
            {
                if (paragraph + Layout.Lines[i].Start >= line)
                    continue;
                line = paragraph + Layout.Lines[i].Start;
                count--;
            }
        }

        return line;
    }

    private void FindEnd()
    {
        int end = Start;
        for (int i = 0; i < LineCount && end < text.Length; i++)
        {
            int feed = text.IndexOf('\n', end, Math.Min(MaxCharacters, text.Length - end));
            end = feed >= 0 ? feed + 1 : CaretMovement.Within(text, end + MaxCharacters);
        }

        End = end;
    }

    private void ShowCharacter(int place)
    {
        if (place >= 0 && place < Start)
            Start = place;
        // Scroll back after text was deleted at the end, so that the field isn't left half empty.
        Start = Math.Min(Start, Fitting(text.Length));
        if (place >= 0)
            Start = Math.Max(Start, Fitting(place));
        FindEndOfRow();
        // Cut off from the text before it, a row can be wider: letters and quotation marks depend on their neighbours.
        while (End < place)
        {
            Start = CaretMovement.Next(text, Start);
            FindEndOfRow();
        }
    }

    private void FindEndOfRow()
    {
        int limit = CaretMovement.Within(text, Start + MaxCharacters);
        Layout.Break(text[Start..limit], settings, float.PositiveInfinity);
        float x = 0;
        End = Start;
        foreach (ref readonly TextUnit unit in Layout.Units)
        {
            x += unit.Width;
            if (x > size.X + 0.01f)
                break;
            End++;
        }

        End = CaretMovement.Within(text, End);
    }

    /// <summary>The lowest index from which the text up to <paramref name="end"/> fits into the width.</summary>
    private int Fitting(int end)
    {
        int first = CaretMovement.Within(text, end - MaxCharacters);
        Layout.Break(text[first..end], settings, float.PositiveInfinity);
        float x = 0;
        int start = end;
        for (int i = Layout.Units.Length - 1; i >= 0; i--)
        {
            x += Layout.Units[i].Width;
            if (x > size.X + 0.01f)
                break;
            if (Layout.Units[i].Width > 0)
                start = first + i;
        }

        return CaretMovement.After(text, start);
    }
}
