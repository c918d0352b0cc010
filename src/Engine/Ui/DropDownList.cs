using Engine.Scene;

namespace Engine.Ui;

/// <summary>The open list of a drop-down, styled like it. An invisible graphic covers the canvas, so that a click outside closes the list.</summary>
internal sealed class DropDownList : UiGraphic, IPointerClick
{
    private const int Topmost = short.MaxValue;
    private const float MaxRows = 8, Gap = 2;

    private DropDown? owner;

    public static DropDownList Open(DropDown owner, Canvas root)
    {
        // A layout on the canvas places every rectangle directly below it, so put a plain object between.
        var between = new SceneObject("Options", root.Transform);
        var list = new SceneObject("Options", between.Transform) { Layer = owner.SceneObject.Layer }.Add<DropDownList>();
        list.owner = owner;
        (list.Rectangle.Pivot, list.Rectangle.SizeDifference) = (root.Rectangle.Pivot, root.Rectangle.Size);
        list.SceneObject.Add<Canvas>().Order = Topmost;
        list.Build(root);
        return list;
    }

    void IPointerClick.PointerClicked(PointerEvent e) => owner!.Close();

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer) { }

    /// <inheritdoc/>
    protected override void OnFrame()
    {
        if (Input.Keyboard.Pressed(Input.Key.Escape))
            owner!.Close();
    }

    private void Build(Canvas root)
    {
        Vector4 place = Face(owner!).AreaInCanvas;
        Rect whole = root.Rectangle.Rect;
        float row = place.W - place.Y, wanted = row * Math.Min(owner!.Options.Count, MaxRows);
        float below = place.Y - Gap - whole.Y, above = whole.Y + whole.Height - place.W - Gap;
        bool opensDown = below >= wanted || below >= above;
        float height = Math.Min(wanted, row * Math.Max(1, MathF.Floor((opensDown ? below : above) / row)));

        var view = new SceneObject("View", Transform) { Layer = SceneObject.Layer }.Add<ClipRectangle>();
        Put(view.Rectangle, new(place.X - whole.X, opensDown ? place.Y - Gap - height - whole.Y : place.W + Gap - whole.Y), new(place.Z - place.X, height));
        var content = new SceneObject("Content", view.Transform) { Layer = SceneObject.Layer }.Add<UiRectangle>();
        content.AnchorMin = new(0, 1);
        content.AnchorMax = Vector2.One;
        content.Pivot = new(0.5f, 1);
        content.SizeDifference = new(0, row * owner.Options.Count);
        for (int i = 0; i < owner.Options.Count; i++)
            AddRow(content, i, row);

        ScrollView scroll = view.SceneObject.Add<ScrollView>();
        scroll.Content = content;
        scroll.Horizontal = false;
        // Scroll by whole rows, so that the selected option is near the middle.
        int rows = (int)(height / row + 0.01f);
        content.AnchoredPosition = new(0, row * Math.Clamp(owner.Index - rows / 2, 0, owner.Options.Count - rows));
    }

    private void AddRow(UiRectangle content, int option, float height)
    {
        var o = new SceneObject(owner!.Options[option], content.Transform) { Layer = SceneObject.Layer };
        UiGraphic background = AddBackground(o);
        background.Rectangle.AnchorMin = new(0, 1);
        background.Rectangle.AnchorMax = Vector2.One;
        background.Rectangle.Pivot = new(0.5f, 1);
        background.Rectangle.SizeDifference = new(0, height);
        background.Rectangle.AnchoredPosition = new(0, -height * option);

        DropDownRow row = o.Add<DropDownRow>();
        (row.Menu, row.Option) = (owner, option);
        if (option == owner.Index)
            row.NormalColor = owner.PressedColor;
        if (owner.Caption is not { } caption || caption == null)
            return;
        Label label = new SceneObject("Text", o.Transform) { Layer = SceneObject.Layer }.Add<Label>();
        Fill(label.Rectangle);
        // Give the row's label the same side margins as the drop-down's caption.
        Vector4 own = Face(owner).AreaInCanvas, text = caption.Rectangle.AreaInCanvas;
        label.Rectangle.EdgeMin = new(text.X - own.X, 0);
        label.Rectangle.EdgeMax = new(text.Z - own.Z, 0);
        label.Text = owner.Options[option];
        label.Font = caption.Font;
        // The caption may be scaled with its window; the list isn't. Rounded down, so that the text fits into its row.
        label.FontSize = (int)(caption.FontSize * caption.Rectangle.InCanvas.Scale.Y + 0.01f);
        label.Style = caption.Style;
        label.Color = caption.Color;
        label.Anchor = (Text.TextAnchor)((int)caption.Anchor % 3 + 3);
        label.TakesPointer = false;
    }

    private UiGraphic AddBackground(SceneObject row)
    {
        UiGraphic? source = owner!.Target;
        if (source is SpriteImage { Sprite: not null } image)
        {
            SpriteImage copy = row.Add<SpriteImage>();
            copy.Sprite = image.Sprite;
            copy.Color = image.Color;
            copy.Material = image.Material;
            return copy;
        }

        TextureImage plain = row.Add<TextureImage>();
        plain.Color = source == null ? new Color(0.2f, 0.2f, 0.2f) : source.Color;
        if (source.OrNull() is TextureImage texture)
        {
            plain.Texture = texture.Texture;
            plain.Uv = texture.Uv;
            plain.Material = texture.Material;
        }

        return plain;
    }

    /// <summary>The rectangle under which the list opens.</summary>
    private static UiRectangle Face(DropDown owner) => owner.Target != null ? owner.Target.Rectangle : UiRectangle.Of(owner.SceneObject);

    private static void Fill(UiRectangle rectangle)
    {
        rectangle.AnchorMin = rectangle.SizeDifference = default;
        rectangle.AnchorMax = Vector2.One;
    }

    /// <summary>Positions a rectangle relative to its parent's lower left corner.</summary>
    private static void Put(UiRectangle rectangle, Vector2 corner, Vector2 size)
    {
        rectangle.AnchorMin = rectangle.AnchorMax = rectangle.Pivot = default;
        rectangle.AnchoredPosition = corner;
        rectangle.SizeDifference = size;
    }
}

/// <summary>One option of an open list.</summary>
internal sealed class DropDownRow : Control, IPointerClick
{
    [NotStored]
    public DropDown? Menu { get; set; }

    [NotStored]
    public int Option { get; set; }

    void IPointerClick.PointerClicked(PointerEvent e)
    {
        if (e.Button == 0)
            Menu?.Choose(Option);
    }
}
