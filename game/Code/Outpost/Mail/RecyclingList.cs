using CustomScrollR;

namespace Outpost;

/// <summary>
/// Fits a one-column recycling layout into a stack. The layout counts its items once, when it is created, so the view starts at the greatest
/// height that it will ever have and only shrinks afterwards.
/// </summary>
public sealed class RecyclingList : StageBehaviour
{
    private const float MaxHeight = 740, InitialWidth = 100;

    private UiRectangle room = null!, view = null!;
    private HVLayout layout = null!;
    private ScrollThumb thumb = null!;
    private float pitch;

    /// <summary>Adds the list to a parent that must be inactive.</summary>
    public T Build<T>(Component template, float itemHeight) where T : HVLayout
    {
        const int spacing = (int)MailViews.CellGap;
        room = this.Rectangle();
        view = this.Fill<ClipRectangle>("View").Rectangle();
        // Takes the pointer between and below the items, so that the list can be dragged there.
        view.SceneObject.Add<Box>().Color = Color.Clear;
        SetFromTopLeft(view, new(InitialWidth + spacing, MaxHeight));
        SetFromTopLeft(template.Rectangle(), new(InitialWidth, itemHeight));

        T list = view.Fill<T>("Content");
        list.mScrollVerticalStyle = true;
        list.ItemTemplate = template.SceneObject;
        list.padding.spacing = spacing;
        list._scroll = view.SceneObject.Add<ScrollView>();
        list._scroll.Content = list.Rectangle();
        list._scroll.Horizontal = false;
        thumb = view.SceneObject.Add<ScrollThumb>();
        pitch = itemHeight + spacing;
        layout = list;
        return list;
    }

    protected override void OnLateFrame()
    {
        float height = Math.Max(0, layout.mItemNumber * pitch - MailViews.CellGap);
        thumb.ListHeight = height;
        // The layout makes room for all its items, so a short list could be scrolled out of sight.
        UiRectangle content = layout.Rectangle();
        if (content.SizeDifference.Y > height)
            content.SizeDifference = content.SizeDifference with { Y = height };

        var size = new Vector2(room.Rect.Width, Math.Min(room.Rect.Height, MaxHeight));
        if (size == view.SizeDifference)
            return;
        view.SizeDifference = size;
        foreach (ItemMark_HG item in layout.items)
            item.Rectangle().SizeDifference = item.Rectangle().SizeDifference with { X = size.X - ScrollThumb.Gutter };
    }

    private static void SetFromTopLeft(UiRectangle rectangle, Vector2 size)
    {
        rectangle.AnchorMin = Vector2.UnitY;
        rectangle.AnchorMax = Vector2.UnitY;
        rectangle.Pivot = Vector2.UnitY;
        rectangle.SizeDifference = size;
    }
}
