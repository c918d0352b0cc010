using Engine.Text;

namespace Outpost;

/// <summary>Builders for the game's UI elements. Each call adds a child to its parent.</summary>
public static class Parts
{
    private const float MinListHeight = 220;

    /// <summary>A canvas over the whole window.</summary>
    public static Canvas Canvas(string name, int order)
    {
        Canvas canvas = new SceneObject(name).Add<Canvas>();
        canvas.Order = order;
        canvas.SceneObject.Add<WindowFitter>();
        return canvas;
    }

    /// <summary>Adds a child with a component, stretched over the parent.</summary>
    public static T Fill<T>(this Component parent, string name) where T : Component
    {
        var o = new SceneObject(name, parent.Transform);
        T part = o.Add<T>();
        UiRectangle rectangle = o.Get<UiRectangle>() ?? o.Add<UiRectangle>();
        (rectangle.AnchorMin, rectangle.AnchorMax) = (Vector2.Zero, Vector2.One);
        rectangle.SizeDifference = default;
        return part;
    }

    public static Stack Column(this Component parent, float spacing = Look.Gap, float padding = 0)
    {
        var stack = parent.Fill<Stack>("Column");
        (stack.Spacing, stack.Padding) = (spacing, padding);
        return stack;
    }

    public static Stack Row(this Component parent, float spacing = Look.Gap)
    {
        var stack = parent.Fill<Stack>("Row");
        (stack.Spacing, stack.IsRow) = (spacing, true);
        return stack;
    }

    /// <summary>A row in a landscape window, a column in a portrait one.</summary>
    public static Stack Sides(this Component parent)
    {
        var stack = parent.Fill<Stack>("Sides");
        stack.FollowsWindow = true;
        return stack;
    }

    /// <summary>A card with a heading, unless that is empty.</summary>
    public static Stack Card(this Component parent, string heading = "")
    {
        var box = parent.Fill<Box>(heading.Length > 0 ? heading : "Card");
        box.Color = Look.Card;
        box.Foot = Look.LowCard;
        box.Edge = Look.CardEdge;
        box.EdgeWidth = 2;
        var stack = box.SceneObject.Add<Stack>();
        (stack.Spacing, stack.Padding) = (Look.Gap * 0.7f, Look.Inset);
        if (heading.Length > 0)
            stack.Text(heading, Look.HeadSize, Look.Gold);
        return stack;
    }

    public static Label Text(this Component parent, string text, int size = Look.TextSize, Color? color = null, TextAnchor anchor = TextAnchor.MiddleLeft)
    {
        var label = parent.Fill<Label>("Text");
        label.Text = text;
        label.FontSize = size;
        label.Color = color ?? Look.Text;
        label.Anchor = anchor;
        label.TakesPointer = false;
        return label;
    }

    public static Button Button(this Component parent, string text, Action? clicked, Color? color = null)
    {
        var box = parent.Fill<Box>(text);
        Color head = color ?? Look.Gold;
        box.Color = head;
        box.Foot = head * new Color(0.86f, 0.78f, 0.74f);
        box.Round = Look.LowRound;
        box.Text(text, Look.TextSize, Look.DarkText, TextAnchor.MiddleCenter).Style = TextStyle.Bold;
        var button = box.SceneObject.Add<Button>();
        button.DisabledColor = new(0.55f, 0.58f, 0.7f, 0.45f);
        if (clicked != null)
            button.Clicked.Add(clicked);
        return button.Sized(0, Look.ButtonHeight);
    }

    /// <summary>A bar that fills from the left, with a text on it.</summary>
    public static Bar Bar(this Component parent, Color color)
    {
        var well = parent.Fill<Box>("Bar");
        (well.Color, well.Round) = (Look.Well, Look.BarHeight / 2);
        var bar = well.SceneObject.Add<Bar>();
        bar.Sized(0, Look.BarHeight);
        bar.Build(color);
        return bar;
    }

    /// <summary>An on/off switch with a caption. <paramref name="changed"/> is also invoked once with the initial state.</summary>
    public static Toggle Switch(this Component parent, string text, bool isOn, Action<bool> changed)
    {
        const float width = 64, height = 36, inset = 4;
        Stack row = parent.Row(Look.Gap * 0.7f);
        row.SceneObject.Add<Box>().Color = Color.Clear;
        var track = row.Fill<Box>("Track").Sized(width, height);
        track.Round = height / 2;
        var knob = track.Fill<Box>("Knob");
        knob.Round = height / 2 - inset;
        knob.Rectangle.SizeDifference = new(height - width - 2 * inset, -2 * inset);
        row.Text(text).Growing();

        var toggle = row.SceneObject.Add<Toggle>();
        toggle.IsOn = isOn;
        toggle.Changed.Add(Apply);
        Apply(isOn);
        return toggle;

        void Apply(bool on)
        {
            track.Color = on ? Look.Green : Look.Well;
            knob.Color = on ? Look.Text : Look.QuietText;
            knob.Rectangle.AnchoredPosition = new((on ? 1 : -1) * (width - height) / 2, 0);
            changed(on);
        }
    }

    public static Slider Slider(this Component parent, float min, float max, float value, Action<float> changed)
    {
        const float thickness = 12, knob = 44;
        var track = parent.Fill<Box>("Slider");
        track.Color = Color.Clear;
        var well = track.Fill<Box>("Track");
        well.Color = Look.CardEdge;
        well.Round = thickness / 2;
        well.TakesPointer = false;
        (well.Rectangle.AnchorMin, well.Rectangle.AnchorMax) = (new(0, 0.5f), new(1, 0.5f));
        well.Rectangle.SizeDifference = new(-knob, thickness);
        var fill = well.Fill<Box>("Fill");
        fill.Color = Look.Gold;
        fill.Round = thickness / 2;
        fill.TakesPointer = false;
        var handle = well.Fill<Box>("Handle");
        handle.Color = Look.Gold;
        handle.Foot = Look.DeepGold;
        handle.Round = knob / 2;
        handle.TakesPointer = false;
        (handle.Rectangle.AnchorMin, handle.Rectangle.AnchorMax) = (new(0, 0.5f), new(0, 0.5f));
        handle.Rectangle.SizeDifference = new(knob, knob);

        var slider = track.SceneObject.Add<Slider>();
        slider.Target = handle;
        slider.Fill = fill.Rectangle;
        slider.Handle = handle.Rectangle;
        slider.Max = max;
        slider.Min = min;
        slider.Value = value;
        slider.Changed.Add(changed);
        return slider.Sized(0, knob + 8);
    }

    /// <summary>A one-line input that submits on Enter, clears itself and keeps the focus. It doesn't submit blanks.</summary>
    public static TextField Field(this Component parent, string hint, Action<string> entered)
    {
        TextField field = parent.Input(hint);
        field.EditingEnded.Add(text =>
        {
            if (string.IsNullOrWhiteSpace(text) || !field.WasConfirmed)
                return;
            field.Text = "";
            entered(text);
            field.Focus();
        });
        return field;
    }

    /// <summary>An input field that keeps its text. A multi-line one has no height of its own: make it grow.</summary>
    public static TextField Input(this Component parent, string hint = "", int size = Look.TextSize, bool multiline = false)
    {
        Box box = parent.Well("Field");
        Label Inside(string text, Color color)
        {
            Label label = box.Text(text, size, color, multiline ? TextAnchor.UpperLeft : TextAnchor.MiddleLeft);
            label.Rectangle.SizeDifference = new(-2 * Look.Gap, multiline ? -Look.Gap : 0);
            return label;
        }

        var field = box.SceneObject.Add<TextField>();
        field.Multiline = multiline;
        field.Placeholder = Inside(hint, Look.QuietText);
        field.TextLabel = Inside("", Look.Text);
        return multiline ? field : field.Sized(0, Look.ButtonHeight);
    }

    /// <summary>A square that shows a mark while it is on. Unlike a switch it needs no listener, so it can be cloned and set silently.</summary>
    public static Toggle Checkbox(this Component parent)
    {
        const float side = 44, inset = 10;
        Box box = parent.Well("Checkbox");
        var mark = box.Fill<Box>("Mark");
        mark.Color = Look.Gold;
        mark.Round = Look.LowRound / 2;
        mark.Rectangle.SizeDifference = new(-2 * inset);
        var toggle = box.SceneObject.Add<Toggle>();
        toggle.Mark = mark;
        return toggle.Sized(side, side);
    }

    /// <summary>An empty drop-down list.</summary>
    public static DropDown DropDown(this Component parent)
    {
        Box box = parent.Well("Drop-down");
        // The open list takes this colour and must hide what is behind it.
        box.Color = Look.Well with { A = 1 };
        Label caption = box.Text(""), arrow = box.Text("▼", Look.SmallSize, Look.Gold, TextAnchor.MiddleRight);
        caption.Rectangle.SizeDifference = new(-2 * Look.Gap, 0);
        arrow.Rectangle.SizeDifference = new(-2 * Look.Gap, 0);
        var list = box.SceneObject.Add<DropDown>();
        list.Caption = caption;
        return list.Sized(0, Look.ButtonHeight);
    }

    /// <summary>A scrolling list. Returns the stack that takes its items.</summary>
    /// <param name="growsUp">Starts the list at the bottom and adds an <see cref="EndFollower"/>, as a chat needs.</param>
    public static Stack Scroll(this Component parent, float spacing = Look.Gap, bool growsUp = false)
    {
        var window = parent.Fill<ClipRectangle>("Scroll");
        // An invisible background, so that the list can be dragged by its empty areas too.
        var ground = window.SceneObject.Add<Box>();
        ground.Color = Color.Clear;
        var scroll = window.SceneObject.Add<ScrollView>();
        scroll.Horizontal = false;
        Stack content = window.Column(spacing);
        content.FitsHeight = true;
        UiRectangle rectangle = content.SceneObject.Get<UiRectangle>()!;
        float end = growsUp ? 0 : 1;
        rectangle.AnchorMin = new(0, end);
        rectangle.AnchorMax = new(1, end);
        rectangle.Pivot = new(0.5f, end);
        scroll.Content = rectangle;
        window.SceneObject.Add<ScrollThumb>();
        if (growsUp)
            window.SceneObject.Add<EndFollower>();
        window.Growing(minHeight: MinListHeight);
        return content;
    }

    /// <summary>A column that fills the free room, and scrolls when its content needs more.</summary>
    public static Stack Page(this Component parent)
    {
        Stack content = parent.Scroll();
        content.FillsParent = true;
        content.SceneObject.Get<UiRectangle>()!.AnchorMin = Vector2.Zero;
        content.Transform.Parent!.SceneObject.Get<ScrollView>()!.Overshoot = false;
        return content;
    }

    /// <summary>Gives an element a fixed width and height; 0 leaves that axis unchanged.</summary>
    public static T Sized<T>(this T part, float width, float height) where T : Component
    {
        Cell cell = CellOf(part);
        cell.Size = new(width > 0 ? width : cell.Size.X, height > 0 ? height : cell.Size.Y);
        return part;
    }

    /// <summary>Gives an element a share of the free space. It gets at least the height of its content, and <paramref name="minHeight"/>.</summary>
    public static T Growing<T>(this T part, float share = 1, float minHeight = 0) where T : Component
    {
        Cell cell = CellOf(part);
        cell.Grow = share;
        cell.MinHeight = minHeight;
        return part;
    }

    private static Box Well(this Component parent, string name)
    {
        var box = parent.Fill<Box>(name);
        box.Color = Look.Well;
        box.Edge = Look.CardEdge;
        box.EdgeWidth = 2;
        box.Round = Look.LowRound;
        return box;
    }

    private static Cell CellOf(Component part) => part.SceneObject.Get<Cell>() ?? part.SceneObject.Add<Cell>();
}
