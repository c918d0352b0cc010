using System.Numerics;
using CustomScrollR;
using Engine.Application;
using Engine.Hosting;
using Engine.Scene;
using Engine.Ui;

namespace ClientKit.Tests.MailScenes;

public sealed class RecyclingLayoutTests : IDisposable
{
    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void Creates_one_line_more_than_fits_into_the_view()
    {
        HVLayout layout = Create(vertical: true, view: new(500, 1000), item: new(200, 100), new() { spacing = 10, top = 5, bottom = 5, left = 3 });

        Assert.Equal(22, layout.items.Count);
        Assert.Equal(new Vector2(0, 1210), layout._content!.SizeDifference);
        Assert.Equal(new Vector2(213, -115), layout.items[3].Rectangle.AnchoredPosition);
        Assert.Contains(host.Entries, entry => entry is { Kind: LogKind.Warning, Text: "行数(rows)：3    列数(cols)：10" });
        Assert.Contains(host.Entries, entry => entry is { Kind: LogKind.Warning, Text: "_startIndex:0\t_endIndex:21" });
    }

    [Fact]
    public void Items_beyond_the_records_are_bound_to_null()
    {
        HVLayout layout = Create();
        var bound = new List<int?>();
        layout.inititemCall.Add((_, data) => bound.Add(data?.mId));

        layout.RefreshItemDataList(Records(20), 3);
        Scroll(layout, 150);

        Assert.Equal([0, 1, 2, null, null, null, null, null], bound);
    }

    [Fact]
    public void The_content_grows_and_shrinks_with_an_incomplete_last_line()
    {
        HVLayout layout = Create();
        layout.RefreshItemDataList(Records(11), 11);

        Scroll(layout, 110, 100, 90);
        Assert.Equal(Enumerable.Range(3, 8), Shown(layout));
        Assert.Equal(600, layout._content!.SizeDifference.Y);

        Scroll(layout, -150, -160);
        Assert.Equal(Enumerable.Range(0, 8), Shown(layout));
        Assert.Equal(400, layout._content.SizeDifference.Y);
    }

    [Fact]
    public void Moves_of_one_and_a_half_units_never_recycle()
    {
        HVLayout layout = Create();
        layout.RefreshItemDataList(Records(100), 100);

        Scroll(layout, [.. Enumerable.Repeat(1.5f, 200)]);

        Assert.Equal(0, layout.items[0].Index);
    }

    [Theory]
    [InlineData(null)]
    [InlineData(5)]
    public void A_null_or_short_list_returns_to_the_start_and_stops_the_recycling(int? records)
    {
        HVLayout layout = Create();
        layout.RefreshItemDataList(Records(100), 100);
        Scroll(layout, 110);

        layout.RefreshItemDataList(records is { } count ? Records(count) : null, 50);
        Assert.Equal(Vector2.Zero, layout._content!.AnchoredPosition);
        Assert.Equal(Vector2.Zero, layout.items[0].Rectangle.AnchoredPosition);

        Scroll(layout, 150, 100);
        Assert.Equal(Enumerable.Range(2, 8), Shown(layout));
    }

    [Theory]
    [InlineData(50, true)]
    [InlineData(250, false)]
    public void A_narrow_view_or_a_template_without_rectangle_gives_no_items(float viewWidth, bool hasRectangle)
    {
        HVLayout layout = Create(vertical: true, view: new(viewWidth, 300), item: hasRectangle ? new(100, 100) : null, new());

        layout.RefreshItemDataList(Records(10), 10);
        layout.ValueChangedCall(default);

        Assert.Empty(layout.items);
        Assert.Equal(hasRectangle ? 0 : 1, host.Entries.Count(entry => entry.Kind is LogKind.Error or LogKind.Exception));
    }

    [Theory]
    [InlineData(true, 1)]
    [InlineData(true, 3)]
    [InlineData(false, 2)]
    public void Random_scrolling_leaves_no_gap_and_shows_no_record_twice(bool vertical, int columns)
    {
        const int pitch = 110, viewLength = 480, records = 600;
        HVLayout layout = Create(vertical, vertical ? new(columns * pitch, viewLength) : new(viewLength, columns * pitch), new(100), new() { spacing = 10 });
        layout.RefreshItemDataList(Records(records), records);
        var random = new Random(1);
        float offset = 0;

        for (int step = 0; step < 10_000; step++)
        {
            // Drifts to the end and back, and stays within the content as a scroll view does.
            float length = layout._content!.SizeDifference[vertical ? 1 : 0];
            float wanted = offset + random.Next(2, 60) * (random.Next(4) == 0 == step < 5000 ? -1 : 1);
            float move = Math.Clamp(wanted, 0, length - viewLength) - offset;
            offset += move;
            Scroll(layout, move);

            int first = layout.items[0].Index;
            Assert.Equal(Enumerable.Range(first, layout.items.Count), Shown(layout));
            foreach (ItemMark_HG item in layout.items)
            {
                (int line, int column) = Math.DivRem(item.Index, columns);
                Assert.Equal(vertical ? new(column * pitch, -line * pitch) : new Vector2(line * pitch, -column * pitch), item.Rectangle.AnchoredPosition);
            }

            Assert.InRange(offset, first / columns * pitch - 10, (layout.items[^1].Index / columns + 1) * pitch - viewLength);
            if (step == 4999)
                Assert.Equal(records - 1, layout.items.Max(item => item.Index), tolerance: 2.0 * columns);
        }
    }

    [Fact]
    public void Scrolling_ten_thousand_records_allocates_nothing_and_creates_no_item()
    {
        HVLayout layout = Create();
        layout.inititemCall.Add(static (_, _) => { });
        layout.RefreshItemDataList(Records(10_000), 10_000);
        float[] moves = [110, 90, -100];

        Assert.Equal(0, Allocations.Of(() => Scroll(layout, moves), times: 1000));
        Assert.True(layout.items[0].Index > 2000);
        Assert.Equal(8, layout.Transform.ChildCount);
    }

    private static List<ScrollItemData> Records(int count) => [.. Enumerable.Range(0, count).Select(id => new ScrollItemData(id))];

    private static IEnumerable<int> Shown(HVLayout layout) => layout.items.Select(item => item.Index);

    /// <summary>Moves the content towards its end by each distance, and reports each move as the scroll view would.</summary>
    private static void Scroll(HVLayout layout, params ReadOnlySpan<float> moves)
    {
        foreach (float move in moves)
        {
            layout._content!.AnchoredPosition += layout.mScrollVerticalStyle ? new(0, move) : new Vector2(-move, 0);
            layout._scroll.Changed.Invoke(default);
        }
    }

    private static HVLayout Create() => Create(vertical: true, view: new(250, 300), item: new(100, 100), new());

    private static HVLayout Create(bool vertical, Vector2 view, Vector2? item, Layout.Padding padding)
    {
        var root = new SceneObject("Root") { Active = false };
        var template = new SceneObject("Item");
        if (item is { } size)
            template.Add<UiRectangle>().SizeDifference = size;
        HVLayout layout = TestControls.RecyclingList<HVLayout>(root, template, view);
        layout.mScrollVerticalStyle = vertical;
        layout.padding = padding;
        root.Active = true;
        return layout;
    }
}
