using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Input;
using Engine.Rendering;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>The implementation of <see cref="DebugUi"/>: calls the debug panels and draws their controls.</summary>
internal sealed class DebugPanels(
    UiState ui, GraphicsState graphics, RenderLists rendering, FontLibrary fonts, ScreenState screen, InputState input, Clocks clocks)
{
    private const float Margin = 4;

    private static readonly Color boxColor = new(0.1f, 0.1f, 0.1f, 0.7f), buttonColor = new(0.35f, 0.35f, 0.35f, 0.9f),
        pressedColor = new(0.2f, 0.2f, 0.2f, 0.9f);

    private readonly CreationList<Component> panels = ui.Tree.Watch(static component => component is IDebugPanel);
    private readonly Stack<Area> areas = new();
    private readonly TextGenerator generator = new();
    private readonly VertexBuffer buffer = new();
    private readonly List<Piece> pieces = [];
    private readonly DrawList list = new();
    private readonly DebugEvent current = new();
    private readonly ClickCounter clicks = new(clocks);
    private readonly Geometry geometry = new(CanvasPainter.Layout);
    private int controls, pressed;

    public DebugStyle BoxStyle { get; } = new() { Anchor = TextAnchor.UpperCenter };
    public DebugStyle LabelStyle { get; } = new();
    public DebugStyle ButtonStyle { get; } = new() { Anchor = TextAnchor.MiddleCenter };
    public DebugStyle ToggleStyle { get; } = new() { Anchor = TextAnchor.MiddleLeft };

    public DebugEvent? Event { get; private set; }

    private bool IsDrawing => Event is { Kind: DebugEventKind.Draw };

    /// <summary>Calls the panels for each input event of the frame, then once more to draw.</summary>
    public void Run()
    {
        if (panels.Count == 0)
            return;
        for (int button = 0; button <= 2; button++)
        {
            if (input.Buttons.Pressed(button))
                Call(DebugEventKind.MouseDown, button, clicks.Count(button, input.MousePosition));
            if (input.IsInterrupted)
                pressed = 0;
            if (input.Buttons.Released(button))
                Call(DebugEventKind.MouseUp, button, 1);
        }

        for (int i = 0; i < input.Strokes.Count; i++)
        {
            if (input.Strokes[i].Key != Key.None)
                Call(DebugEventKind.KeyDown, 0, 0);
        }

        Call(DebugEventKind.Draw, 0, 0);
        Show();
    }

    public void Begin(Rect area) => areas.Push(new Area { Place = InArea(area) });

    public void End()
    {
        if (areas.Count > 1)
            areas.Pop();
        else
            Log.Error("DebugUi.End without Begin.");
    }

    /// <summary>Converts a rectangle in the current area to screen pixels from the top left.</summary>
    public Rect InArea(Rect area)
    {
        Rect around = CurrentArea.Place;
        return area with { X = around.X + area.X, Y = around.Y + area.Y };
    }

    /// <summary>Reserves the next row of the current area and returns its top.</summary>
    public float Reserve(float height)
    {
        Area area = CurrentArea;
        areas.Pop();
        areas.Push(area with { Used = area.Used + height });
        return area.Place.Y + area.Used;
    }

    public Rect Place(string text, DebugStyle style, float width, float height)
    {
        Rect around = CurrentArea.Place;
        if (width <= 0)
            width = around.Width;
        if (height <= 0)
            height = generator.PreferredHeight(text, Settings(style), width - 2 * Margin) + Margin;
        return new(around.X, Reserve(height), width, height);
    }

    /// <summary>Whether the current event completes a click on the control: pressed and released inside it.</summary>
    public bool Press(Rect place, out bool isPressed)
    {
        int control = ++controls;
        bool isInside = place.Contains(Pointer);
        if (Event is { Kind: DebugEventKind.MouseDown, Button: 0 } && isInside)
            pressed = control;
        isPressed = pressed == control;
        return Event is { Kind: DebugEventKind.MouseUp, Button: 0 } && isPressed && isInside;
    }

    public void DrawBox(Rect place, string text) => Draw(place, text, BoxStyle, BoxStyle.Background, boxColor);

    public void DrawLabel(Rect place, string text, DebugStyle style) => Draw(place, text, style, style.Background, plain: null);

    public void DrawButton(Rect place, string text, DebugStyle style, bool isPressed) =>
        Draw(place, text, style, isPressed && style.PressedBackground != null ? style.PressedBackground : style.Background,
            isPressed ? pressedColor : buttonColor);

    public void DrawToggle(Rect place, bool on, string text, DebugStyle style, bool isPressed)
    {
        if (!IsDrawing)
            return;
        float side = Math.Min(style.FontSize, place.Height);
        var box = new Rect(place.X + Margin, place.Y + (place.Height - side) / 2, side, side);
        DrawButton(box, "", style, isPressed);
        if (on)
            AddArea(new(box.X + side / 4, box.Y + side / 4, side / 2, side / 2), Texture.White, style.Color);
        AddText(place with { X = place.X + side + Margin, Width = place.Width - side - Margin }, text, style);
    }

    private Area CurrentArea => areas.TryPeek(out Area area) ? area
        : throw new InvalidOperationException("The debug UI can only be used within IDebugPanel.DrawDebug.");

    /// <summary>The mouse position from the top left of the screen.</summary>
    private Vector2 Pointer => new(input.MousePosition.X, screen.Height - input.MousePosition.Y);

    private static TextSettings Settings(DebugStyle style) =>
        new() { Size = style.FontSize, Color = style.Color, Anchor = style.Anchor, Vertical = TextOverflow.Overflow, Markup = true };

    private void Call(DebugEventKind kind, int button, int clicks)
    {
        current.Kind = kind;
        current.Button = button;
        current.ClickCount = clicks;
        current.Position = Pointer;
        Event = current;
        controls = 0;
        var whole = new Area { Place = new(0, 0, screen.Width, screen.Height) };
        panels.Visit((areas, whole), static (panel, call) =>
        {
            if (panel.OrNull() is not { IsActive: true })
                return;
            call.areas.Clear();
            call.areas.Push(call.whole);
            ((IDebugPanel)panel).DrawDebug();
        });
        areas.Clear();
        Event = null;
        if (kind == DebugEventKind.MouseUp)
            pressed = 0;
    }

    /// <summary>Draws the text over the background texture or, without one, over the plain colour if that is given.</summary>
    private void Draw(Rect place, string text, DebugStyle style, Texture? background, Color? plain)
    {
        if (!IsDrawing)
            return;
        if (background != null)
            AddArea(place, background, Color.White);
        else if (plain is { } color)
            AddArea(place, Texture.White, color);
        AddText(place, text, style);
    }

    private void AddArea(Rect place, Texture texture, Color color)
    {
        BeginPiece(texture);
        buffer.AddArea(new(place.X, screen.Height - place.Y - place.Height, place.Width, place.Height), new(0, 0, 1, 1), color.To32());
    }

    private void AddText(Rect place, string text, DebugStyle style)
    {
        var size = new Vector2(place.Width - 2 * Margin, place.Height);
        generator.Generate(text, Settings(style), size);
        BeginPiece(fonts.Atlas.Texture);
        var corner = new Vector3(MathF.Round(place.X + Margin), MathF.Round(screen.Height - place.Y - place.Height), 0);
        Span<UiVertex> vertices = CollectionsMarshal.AsSpan(generator.Vertices);
        foreach (ref UiVertex vertex in vertices)
            vertex.Position += corner;
        for (int i = 0; i < vertices.Length; i += 4)
            buffer.AddQuad(vertices.Slice(i, 4));
    }

    private void BeginPiece(Texture texture)
    {
        if (pieces.Count == 0 || !ReferenceEquals(pieces[^1].Texture, texture))
            pieces.Add(new Piece(texture, buffer.Triangles.Length));
    }

    private void Show()
    {
        geometry.WriteVertices(0, buffer.Vertices);
        geometry.WriteIndices(0, buffer.Triangles);
        for (int i = 0; i < pieces.Count; i++)
        {
            int end = i + 1 < pieces.Count ? pieces[i + 1].FirstIndex : buffer.Triangles.Length;
            if (pieces[i].Texture != null && end > pieces[i].FirstIndex)
            {
                list.Add(new DrawItem
                {
                    Geometry = geometry,
                    FirstIndex = pieces[i].FirstIndex,
                    IndexCount = end - pieces[i].FirstIndex,
                    Material = graphics.MaterialOf("UI/Default"),
                    MainTexture = pieces[i].Texture,
                });
            }
        }

        rendering.DrawOnScreen(list);
        list.Clear();
        pieces.Clear();
        buffer.Clear();
    }

    private struct Area
    {
        public Rect Place;
        public float Used;
    }

    private readonly record struct Piece(Texture Texture, int FirstIndex);
}
