namespace Outpost;

/// <summary>A thin bar at the right edge of a scroll view that shows how much is out of sight. Hidden while everything fits.</summary>
public sealed class ScrollThumb : StageBehaviour
{
    /// <summary>The width that the content leaves free for the thumb.</summary>
    public const float Gutter = Width + 10;

    private const float Width = 8, MinShare = 0.08f;

    private ScrollView view = null!;
    private Box thumb = null!;

    /// <summary>The height of the whole list, for a recycling one whose content holds only a part of it.</summary>
    public float? ListHeight { get; set; }

    protected override void OnCreated()
    {
        view = SceneObject.Get<ScrollView>()!;
        thumb = this.Fill<Box>("Thumb");
        thumb.Color = Look.QuietText;
        thumb.Round = Width / 2;
        thumb.TakesPointer = false;
        thumb.Enabled = false;
        thumb.Rectangle.Pivot = new(1, 0.5f);
        thumb.Rectangle.SizeDifference = new(Width, 0);
    }

    protected override void OnLateFrame()
    {
        float visible = SceneObject.Get<UiRectangle>()!.Rect.Height, total = ListHeight ?? view.Content!.Rect.Height;
        thumb.Enabled = total > visible + 1;
        SetGutter(view.Content!, thumb.Enabled ? Gutter : 0);
        if (!thumb.Enabled)
            return;
        float position = ListHeight == null ? view.Position.Y : 1 - view.Content!.AnchoredPosition.Y / (total - visible);
        float share = Math.Max(MinShare, visible / total), bottom = Math.Clamp(position, 0, 1) * (1 - share);
        thumb.Rectangle.AnchorMin = new(1, bottom);
        thumb.Rectangle.AnchorMax = new(1, bottom + share);
    }

    private static void SetGutter(UiRectangle content, float width)
    {
        if (content.SizeDifference.X == -width)
            return;
        content.Pivot = content.Pivot with { X = 0 };
        content.SizeDifference = content.SizeDifference with { X = -width };
    }
}
