using CustomScrollR;
using Package.Runtime.DebugDemo;

namespace Outpost;

/// <summary>
/// Keeps the older mail list where the player has scrolled it. The list screen rebinds the layout at every update, even when a mail was only
/// marked read, and rebinding scrolls to the top. A change of page still starts at the top.
/// </summary>
public sealed class ScrollKeeper : StageBehaviour
{
    private const float Pitch = MailViews.CellHeight + MailViews.CellGap;

    private HVLayout layout = null!;
    private UiRectangle content = null!, view = null!;
    private int page;
    private float offset;
    private bool wasRebound;

    public void Watch(HVLayout list)
    {
        layout = list;
        content = list.Rectangle();
        view = list._scroll.Rectangle();
        list.inititemCall.Add(OnItemBound);
    }

    /// <summary>Scrolls down to a distance from the top, or to the last mail if that comes first.</summary>
    public void ScrollDownTo(float target)
    {
        target = Math.Min(target, layout.mItemNumber * Pitch - MailViews.CellGap - view.Rect.Height);
        // In steps, because the layout recycles at most one line per change.
        while (content.AnchoredPosition.Y < target)
        {
            content.AnchoredPosition = new(0, Math.Min(target, content.AnchoredPosition.Y + Pitch / 2));
            layout._scroll.Changed.Invoke(layout._scroll.Position);
        }
    }

    protected override void OnDisabled() => offset = 0;

    protected override void OnLateFrame()
    {
        if (wasRebound)
            ScrollDownTo(offset);
        wasRebound = false;
        offset = content.AnchoredPosition.Y;
    }

    private void OnItemBound(UiRectangle item, ScrollItemData? data)
    {
        if (data is not MailInfoBtnData { mId: 0 } first || content.AnchoredPosition.Y != 0)
            return;
        wasRebound = true;
        if (first.mExtraType != page)
            offset = 0;
        page = first.mExtraType;
    }
}
