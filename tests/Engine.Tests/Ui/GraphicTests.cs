using Engine.Graphics;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace Engine.Tests.Ui;

public sealed class GraphicTests
{
    [Fact]
    public void A_label_has_a_quad_per_character_and_mesh_effects_run_in_order()
    {
        using var ui = new UiScene();
        var label = ui.Add<Label>(0, 0, 200, 30);
        var first = label.SceneObject.Add<CountingEffect>();
        var second = label.SceneObject.Add<CountingEffect>();
        label.Text = "a b";
        ui.Host.Step();
        Assert.Equal((12, 16), (first.Seen, second.Seen));
        label.Text = "<b>a\n</b>e\u0301中\nthis line is not laid out";
        second.Enabled = false;
        ui.Host.Step();
        Assert.Equal((4 * 31, 16), (first.Seen, second.Seen));
    }

    [Fact]
    public void Graphics_dirtied_during_a_rebuild_are_rebuilt_in_the_same_frame_up_to_a_limit()
    {
        using var ui = new UiScene();
        var chain = ui.Add<Chain>(0, 0, 10, 10);
        chain.Next = chain;
        ui.Host.Step();
        Assert.Equal(10, chain.Builds);
        chain.Next = null;
        ui.Host.Step();
        int before = chain.Builds;
        ui.Host.Step();
        Assert.Equal(before, chain.Builds);
        Assert.Empty(ui.Host.Entries);
    }

    [Fact]
    public void A_graphic_can_supply_its_own_mesh()
    {
        using var ui = new UiScene(20, 20, drawing: true);
        var own = ui.Add<OwnMesh>(0, 0, 10, 10);
        var mesh = new Mesh
        {
            Positions = [new(0, -20, 0), new(0, 0, 0), new(20, 0, 0), new(20, -20, 0)],
            Triangles = [0, 1, 2, 2, 3, 0],
        };
        own.Drawn.SetMesh(mesh);
        own.Show();
        own.Color = new(1, 0, 0);
        own.Rectangle.SizeDifference = new(3, 3);
        ui.Host.Step();
        Assert.Equal(Color.White, ui.Host.Picture().Sample(0.9f, 0.1f));
        own.Drawn.SetMesh(null);
        ui.Host.Step();
        Assert.Equal(Color.Black, ui.Host.Picture().Sample(0.9f, 0.1f));
    }

    [Fact]
    public void The_native_size_is_that_of_the_shown_part_of_the_texture()
    {
        using var ui = new UiScene();
        var image = ui.Add<TextureImage>(0, 0, 5, 5);
        image.Texture = new Texture(40, 30);
        image.Uv = new(0, 0, 0.49f, 2);
        image.SetNativeSize();
        Assert.Equal(new Vector2(20, 60), image.Rectangle.SizeDifference);
    }

    [Fact]
    public void The_material_falls_back_to_the_default_and_supplies_a_missing_texture()
    {
        using var ui = new UiScene();
        var image = ui.Add<TextureImage>(0, 0, 5, 5);
        Material plain = image.Material, gray = new(plain);
        image.Material = gray;
        Assert.Same(gray, image.Material);
        image.Material = null;
        Assert.Same(plain, image.Material);
        image.Texture = null;
        gray.MainTexture = new Texture(2, 2);
        image.Material = gray;
        Assert.Same(gray.MainTexture, image.MainTexture);
    }

    [Fact]
    public void Triangles_can_be_read_changed_and_added_again()
    {
        var buffer = new VertexBuffer();
        buffer.AddQuad([At(0), At(1), At(2), At(3)]);
        var stream = new List<UiVertex>();
        buffer.ReadTriangles(stream);
        Assert.Equal([0, 1, 2, 2, 3, 0], stream.Select(vertex => vertex.Position.X));
        buffer.Clear();
        buffer.AddTriangles(stream);
        Assert.Equal(6, buffer.Count);
        Assert.Throws<ArgumentOutOfRangeException>(() => buffer.AddTriangle(0, 1, 6));

        static UiVertex At(float x) => new() { Position = new(x, 0, 0) };
    }

    [Fact]
    public void Layouts_place_their_children_and_FitContent_resizes_to_them()
    {
        using var ui = new UiScene();
        var column = ui.Add<ColumnLayout>(10, 10, 200, 50);
        column.Spacing = 5;
        column.Padding = new(1, 2, 3, 4);
        var fit = column.SceneObject.Add<FitContent>();
        fit.Height = true;
        var first = ui.Add<TextureImage>(0, 0, 30, 20, column);
        var label = ui.Add<Label>(0, 0, 100, 10, column);
        (label.Text, label.FontSize) = ("two\nlines", 10);
        label.SceneObject.Add<FitContent>().Height = true;
        var grid = ui.Add<GridLayout>(0, 0, 100, 10, column);
        (grid.CellSize, grid.Spacing) = (new(45, 8), new(10, 2));
        grid.SceneObject.Add<FitContent>().Height = true;
        UiRectangle[] cells = [.. Enumerable.Range(0, 5).Select(_ => ui.Add<GroupAlpha>(0, 0, 1, 1, grid).SceneObject.Get<UiRectangle>()!)];
        ui.Host.Step();

        var rectangle = column.SceneObject.Get<UiRectangle>()!;
        Assert.Equal(new Vector2(1, -4), first.Rectangle.AnchoredPosition);
        Assert.Equal(new Vector2(1, -29), label.Rectangle.AnchoredPosition);
        Assert.Equal(24f, label.Rectangle.Rect.Height, 0.01f);
        Assert.Equal(new Vector2(55, -20), cells[^1].AnchoredPosition + new Vector2(55, 0));
        Assert.Equal((28, 4 + 20 + 5 + 24 + 5 + 28 + 2), (grid.SceneObject.Get<UiRectangle>()!.Rect.Height, MathF.Round(rectangle.Rect.Height, 2)));

        // A pooled card, placed by its next owner.
        Vector2 place = cells[0].AnchoredPosition;
        cells[0].SceneObject.Active = false;
        cells[0].AnchoredPosition = new(500, 0);
        cells[0].SceneObject.Active = true;
        ui.Host.Step();
        Assert.Equal(place, cells[0].AnchoredPosition);

        first.SceneObject.Active = false;
        label.Text = "one";
        ui.Host.Step();
        Assert.Equal(-4, label.Rectangle.AnchoredPosition.Y);
        Assert.Equal(4 + 12 + 5 + 28 + 2, rectangle.Rect.Height, 0.01f);
        foreach (UiRectangle child in column.Children)
            child.SceneObject.Active = column.Children.Count == 1;
        Assert.Single(column.Children);
    }

    [Fact]
    public void Rows_that_fill_a_column_follow_its_width()
    {
        using var ui = new UiScene();
        var column = ui.Add<ColumnLayout>(0, 0, 200, 50);
        column.Padding = new(5);
        UiRectangle list = column.SceneObject.Get<UiRectangle>()!, row = ui.Add<TextureImage>(0, 0, -10, 20, column).Rectangle;
        (row.AnchorMin, row.AnchorMax) = (Vector2.UnitY, Vector2.One);
        foreach (float width in (float[])[200, 300])
        {
            list.SizeDifference = new(width, 50);
            ui.Host.Step();
            Assert.Equal((5, width - 10), (row.EdgeMin.X, row.Rect.Width));
        }

        // A column that fits its rows mustn't grow with them in every frame.
        column.SceneObject.Add<FitContent>().Width = true;
        ui.Host.Step(frames: 3);
        float fitted = list.Rect.Width;
        ui.Host.Step(frames: 3);
        Assert.Equal(fitted, list.Rect.Width);
    }

    [Fact]
    public void Every_resize_is_reported_even_after_a_layout_throws()
    {
        using var ui = new UiScene();
        ui.Add<WrongLabel>(0, 0, 10, 10).SceneObject.Add<FitContent>().Width = true;
        var graphic = ui.Add<SizeCounter>(0, 0, 10, 10);
        ui.Host.Step();
        Assert.Equal((1, "NotSupportedException: no width"), (graphic.Sizes, Assert.Single(ui.Host.Entries).Text));
        graphic.Rectangle.SizeDifference = new(20, 10);
        graphic.SceneObject.Active = false;
        ui.Host.Step();
        graphic.SceneObject.Active = true;
        ui.Host.Step();
        Assert.Equal(2, graphic.Sizes);
        graphic.Enabled = false;
        graphic.Rectangle.SizeDifference = new(30, 10);
        ui.Host.Step();
        graphic.Enabled = true;
        ui.Host.Step();
        Assert.Equal(3, graphic.Sizes);
    }

    private sealed class WrongLabel : Label
    {
        public override float PreferredWidth => throw new NotSupportedException("no width");
    }

    private sealed class SizeCounter : UiGraphic
    {
        public int Sizes { get; private set; }

        protected override void OnRectangleChanged() => Sizes++;
    }

    private sealed class CountingEffect : StageBehaviour, IMeshEffect
    {
        public int Seen;

        public void AdjustMesh(VertexBuffer buffer)
        {
            Seen = buffer.Count;
            buffer.AddQuad(new UiVertex[4]);
        }
    }

    private sealed class Chain : UiGraphic
    {
        public Chain? Next;
        public int Builds;

        protected override void BuildMesh(VertexBuffer buffer)
        {
            Builds++;
            Next?.MarkVerticesDirty();
        }
    }

    private sealed class OwnMesh : UiGraphic
    {
        public void Show() => RefreshMaterial();

        protected override void OnEnabled() => TakesPointer = false;

        protected override void BuildMesh(VertexBuffer buffer) => throw new InvalidOperationException("Not asked for.");
    }
}
