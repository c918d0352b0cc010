using System.Text;
using Engine.Application;
using Engine.Input;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>An editable text box.</summary>
public sealed class TextField : Control, IPointerClick, ISubmit, IDragTarget, IWheelTarget
{
    private const int WheelLines = 3;

    private readonly TextViewport viewport = new();
    private string text = "", composition = "";
    private Label? textLabel, placeholder;
    private CaretGraphic? caretGraphic;
    private int caret, anchor;
    private bool multiline;
    // What the wheel has turned but not scrolled yet, in lines: a touchpad turns by fractions.
    private float unscrolled;

    /// <summary>The field's contents. Setting it doesn't raise <see cref="Changed"/>.</summary>
    [AllowNull]
    public string Text
    {
        get => text;
        set
        {
            // The caret goes behind the new text, unless the player is editing in the middle.
            bool isInside = IsEditing && Selection.Start < text.Length;
            text = value ?? "";
            caret = CaretMovement.Within(text, isInside ? caret : text.Length);
            anchor = CaretMovement.Within(text, isInside ? anchor : text.Length);
            ShowText(IsEditing && !isInside ? caret : -1);
        }
    }

    /// <summary>Whether Enter begins a new line.</summary>
    public bool Multiline
    {
        get => multiline;
        set
        {
            multiline = value;
            ShowText(-1);
        }
    }

    /// <summary>The label that shows the visible part of the text.</summary>
    public Label? TextLabel
    {
        get => textLabel;
        set
        {
            if (caretGraphic != null)
                Destroy(caretGraphic.SceneObject);
            caretGraphic = null;
            if (textLabel is not null)
                textLabel.Built = null;
            textLabel = value;
            ShowText(-1);
        }
    }

    /// <summary>The label that is shown while the text is empty.</summary>
    public Label? Placeholder
    {
        get => placeholder;
        set
        {
            placeholder = value;
            ShowText(-1);
        }
    }

    /// <summary>Raised with the new text after each edit by the player.</summary>
    public Signal<string> Changed { get; set; } = new();

    /// <summary>Raised with the text when the player leaves the field or confirms with Enter: see <see cref="WasConfirmed"/>.</summary>
    public Signal<string> EditingEnded { get; set; } = new();

    /// <summary>Whether the player ended the last editing with Enter.</summary>
    public bool WasConfirmed { get; private set; }

    /// <summary>Gives the field the keyboard focus. The caret is where the player left it, or behind a text that was set since.</summary>
    public void Focus()
    {
        if (IsEditing || !CanInteract())
            return;
        Begin();
        ShowText(caret);
    }

    /// <summary>Selects the whole text, so that typing replaces it.</summary>
    public void SelectAll()
    {
        (anchor, caret) = (0, text.Length);
        ShowText(caret);
    }

    /// <summary>Scrolls the line with this character index to the top of the field, or as close as the end of the text allows.</summary>
    public void ScrollTo(int index)
    {
        viewport.Start = index;
        ShowText(-1);
    }

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button != 0 || IsEditing || !CanInteract())
            return;
        Begin();
        if (IsEditing)
            PlaceCaret(e, extends: false);
    }

    void ISubmit.Submitted() => Focus();

    float IDragTarget.UsesOf(Vector2 movement) => IsEditing ? movement.Length() : 0;

    void IDragTarget.BeginDrag(PointerEvent e) { }

    void IDragTarget.Drag(PointerEvent e) => PlaceCaret(e, extends: true);

    void IDragTarget.EndDrag() { }

    bool IWheelTarget.TurnWheel(Vector2 turned)
    {
        if (!multiline || textLabel == null)
            return false;
        unscrolled -= turned.Y * WheelLines;
        int start = viewport.Start, lines = (int)unscrolled;
        viewport.Show(Shown, -1, textLabel, wraps: true);
        viewport.Scroll(lines);
        ShowViewport();
        if (lines != 0 && viewport.Start == start)
        {
            // At an end one line is kept, so that further turns go to what is around the field at once.
            unscrolled = Math.Sign(lines);
            return false;
        }

        unscrolled -= lines;
        return true;
    }

    /// <inheritdoc/>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowText(-1);
    }

    /// <inheritdoc/>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        Stop();
    }

    internal bool IsEditing => ReferenceEquals(Pointers.Field, this);

    internal (int Start, int End) Selection => (Math.Min(caret, anchor), Math.Max(caret, anchor));

    /// <summary>The selection and caret as indices into the label's visible text, and the length of the IME composition.</summary>
    internal (int From, int To, int Caret, int Composed) VisibleSelection()
    {
        var (from, to) = Selection;
        int cursor = caret + (composition.Length > 0 ? Math.Clamp(Pointers.Input.CompositionCaret, 0, composition.Length) : 0);
        return (from - viewport.Start, to - viewport.Start, cursor - viewport.Start, composition.Length);
    }

    /// <summary>Gives up the keyboard focus and raises <see cref="EditingEnded"/>.</summary>
    internal void Leave()
    {
        if (!IsEditing)
            return;
        Stop();
        EditingEnded.Invoke(text);
    }

    /// <summary>Applies this frame's keystrokes from an index on, and returns the index of the first one that is left.</summary>
    internal int HandleKeys(InputState input, int next)
    {
        if (!CanInteract())
        {
            Leave();
            return next;
        }

        while (next < input.Strokes.Count && IsEditing)
        {
            Stroke stroke = input.Strokes[next++];
            if (stroke.Text.Length > 0)
                Write(stroke.Text);
            else if (!stroke.IsComposing)
                Press(stroke, input);
        }

        if (!IsEditing)
            return next;
        if (composition != input.Composition)
        {
            composition = input.Composition;
            ShowText(caret);
        }

        input.TypingArea = AreaOnScreen();
        return next;
    }

    private protected override void Pressed(PointerEvent e)
    {
        // In a scroll view a press may turn into a scroll, so editing only begins with the click.
        if (!IsEditing && SceneObject.GetAbove<ScrollView>() is not null)
            return;
        Begin();
        if (!IsEditing)
            return;
        PlaceCaret(e, extends: Pointers.Input.Keys.Held((int)Key.LeftShift) || Pointers.Input.Keys.Held((int)Key.RightShift));
        if (e.ClickCount != 2)
            return;
        (anchor, caret) = CaretMovement.WordAt(text, caret);
        ShowText(caret);
    }

    private static PointerInput Pointers => Module<UiState>.Current.Pointer;

    private string Shown => composition.Length == 0 ? text : text.Insert(caret, composition);

    private void Begin()
    {
        if (IsEditing)
            return;
        Pointers.Field?.Leave();
        // The other field's end handler may have moved the focus.
        if (Pointers.Field != null || !CanInteract())
            return;
        Pointers.Field = this;
        WasConfirmed = false;
        Pointers.Input.TypingArea = AreaOnScreen();
    }

    private void Stop()
    {
        if (!IsEditing)
            return;
        Pointers.Field = null;
        Pointers.Input.TypingArea = null;
        composition = "";
        anchor = caret;
        if (IsActive)
            ShowText(-1);
        if (caretGraphic != null)
            caretGraphic.SceneObject.Active = false;
    }

    private void Press(Stroke stroke, InputState input)
    {
        bool command = stroke.IsCommand, extends = stroke.IsShifted;
        var (from, to) = Selection;
        switch (stroke.Key)
        {
            case Key.LeftArrow or Key.RightArrow:
                bool goesBack = stroke.Key == Key.LeftArrow != RunsToLeft();
                MoveTo(from < to && !extends ? (goesBack ? from : to) : Beside(goesBack, command), extends);
                break;
            case Key.UpArrow or Key.DownArrow when multiline && textLabel != null:
                MoveTo(BesideLine(stroke.Key == Key.DownArrow), extends);
                break;
            case Key.Home:
                MoveTo(command || !multiline || textLabel == null ? 0 : viewport.LineStart(caret), extends);
                break;
            case Key.End:
                MoveTo(command || !multiline || textLabel == null ? text.Length : viewport.LastInLine(caret), extends);
                break;
            case Key.Backspace:
                Replace(from < to ? from : Beside(before: true, command), to, "");
                break;
            case Key.Delete:
                Replace(from, from < to ? to : Beside(before: false, command), "");
                break;
            case Key.Enter or Key.NumpadEnter when multiline:
                Write("\n");
                break;
            case Key.Enter or Key.NumpadEnter or Key.Escape:
                WasConfirmed = stroke.Key != Key.Escape;
                Leave();
                break;
            case Key.A when command:
                SelectAll();
                break;
            case Key.C or Key.X when command && from < to:
                input.Clipboard = text[from..to];
                if (stroke.Key == Key.X)
                    Replace(from, to, "");
                break;
            case Key.V when command:
                Write(input.Clipboard);
                break;
        }
    }

    /// <summary>The place one character or word before or after the caret.</summary>
    private int Beside(bool before, bool word) => (before, word) switch
    {
        (true, false) => CaretMovement.Previous(text, caret),
        (true, true) => CaretMovement.PreviousWord(text, caret),
        (false, false) => CaretMovement.Next(text, caret),
        (false, true) => CaretMovement.NextWord(text, caret),
    };

    /// <summary>Whether the caret's paragraph runs from right to left as it is shown: what has been scrolled out of view doesn't count.</summary>
    private bool RunsToLeft()
    {
        int start = caret == 0 ? 0 : text.LastIndexOf('\n', caret - 1) + 1, end = text.IndexOf('\n', caret);
        if (viewport.Start <= caret)
            start = Math.Max(start, viewport.Start);
        return BidiOrder.IsRightToLeft(text.AsSpan(start, (end < 0 ? text.Length : end) - start));
    }

    private int BesideLine(bool below)
    {
        int line = viewport.LineStart(caret);
        float across = viewport.Across(caret);
        if (!below)
            return line == 0 ? 0 : viewport.At(viewport.LineStart(line - 1), across);
        int next = viewport.LineEnd(caret);
        bool isLast = next >= text.Length && (text.Length == 0 || text[^1] != '\n' || caret == text.Length);
        return isLast ? text.Length : viewport.At(next, across);
    }

    private void MoveTo(int place, bool extends)
    {
        caret = place;
        if (!extends)
            anchor = place;
        ShowText(caret);
    }

    private void Write(string typed)
    {
        var clean = new StringBuilder(typed.Length);
        foreach (char c in typed)
        {
            if (c == '\n' && !multiline)
                clean.Append(' ');
            else if (!char.IsControl(c) || c is '\n' or '\t')
                clean.Append(c);
        }

        var (from, to) = Selection;
        if (clean.Length > 0)
            Replace(from, to, clean.ToString());
    }

    private void Replace(int from, int to, string by)
    {
        if (from == to && by.Length == 0)
            return;
        text = string.Concat(text.AsSpan(0, from), by, text.AsSpan(to));
        // What was typed may have joined the text after it.
        caret = anchor = CaretMovement.After(text, from + by.Length);
        ShowText(caret);
        Changed.Invoke(text);
    }

    private void PlaceCaret(PointerEvent e, bool extends)
    {
        if (textLabel == null || !textLabel.Rectangle.ScreenToLocal(e.Position, e.PressCamera, out Vector2 local))
            return;
        // The label's mesh may not be rebuilt yet, so lay out its text now.
        textLabel.Generator.Generate(textLabel.Text, textLabel.Settings(), textLabel.Rectangle.Size);
        MoveTo(Math.Min(text.Length, viewport.Start + CaretGraphic.IndexAt(textLabel.Generator, textLabel.Text, local)), extends);
    }

    /// <summary>Updates the labels and scrolls the given index into view; -1 keeps the scroll position.</summary>
    private void ShowText(int place)
    {
        if (!IsActive)
            return;
        if (placeholder != null)
            placeholder.FadeAlpha(text.Length + composition.Length == 0 ? 1 : 0, 0);
        if (textLabel == null)
            return;
        textLabel.Built = LabelBuilt;
        textLabel.Markup = false;
        textLabel.Horizontal = textLabel.Vertical = multiline ? TextOverflow.Wrap : TextOverflow.Overflow;
        viewport.Show(Shown, place < 0 ? place : place + composition.Length, textLabel, multiline);
        ShowViewport();
    }

    /// <summary>Recomputes the visible part of the text if the label's size or font has changed.</summary>
    private void LabelBuilt()
    {
        if (textLabel != null && !viewport.Fits(textLabel))
            ShowText(IsEditing ? caret : -1);
        if (caretGraphic != null)
            caretGraphic.MarkVerticesDirty();
    }

    private void ShowViewport()
    {
        textLabel!.Text = Shown[viewport.Start..viewport.End];
        if (!IsEditing)
            return;
        if (caretGraphic == null)
            caretGraphic = CaretGraphic.Create(this, textLabel);
        caretGraphic.SceneObject.Active = true;
        caretGraphic.Restart();
    }

    /// <summary>The caret's screen rectangle, where the IME shows its candidates; the whole field before the text is laid out.</summary>
    private Rect AreaOnScreen()
    {
        UiRectangle rectangle = (textLabel.OrNull() ?? Target)?.Rectangle ?? UiRectangle.Of(SceneObject);
        if (Canvas.Of(this)?.Outermost is not { } root)
            return default;
        Vector4 area = textLabel != null && CaretGraphic.FindCaret(textLabel, VisibleSelection().Caret) is { } cursor
            ? Areas.TransformBounds(rectangle.InCanvas, new(cursor.X, cursor.Y, cursor.X + cursor.Width, cursor.Y + cursor.Height)) : rectangle.AreaInCanvas;
        Vector2 corner = root.Pixels * root.Rectangle.Pivot + new Vector2(area.X, area.Y) * root.Scale;
        return new(corner.X, corner.Y, (area.Z - area.X) * root.Scale, (area.W - area.Y) * root.Scale);
    }
}
