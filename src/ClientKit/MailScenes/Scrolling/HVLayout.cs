using System.Numerics;
using Engine.Application;
using Engine.Maths;
using Engine.Ui;

namespace CustomScrollR;

/// <summary>
/// A grid that scrolls any number of records over a fixed set of items: as many lines as fit into the view when it is created, plus one.
/// The content reaches only as far as the last bound line and grows and shrinks while the user scrolls.
/// </summary>
public class HVLayout : Layout
{
    private const float MinRecyclingMove = 1.5f;

    // Rows are lines along the scroll direction and columns lie across it, also when scrolling horizontally.
    internal int rows, cols;
    internal Vector2 mOriginSizeDelta;
    internal Vector3 mOriginPosition;
    internal Vector3 gridOldPosition;

    /// <summary>The number of records in the list.</summary>
    public int mItemNumber { get; private set; }

    private Vector2 Pitch => new(templateWidth + padding.spacing, templateHeight + padding.spacing);

    /// <summary>From an item to its neighbour on the next line.</summary>
    private Vector2 LineStep => mScrollVerticalStyle ? new(0, -Pitch.Y) : new(Pitch.X, 0);

    /// <summary>Scrolls to the start and shows the first <paramref name="itemNumber"/> records. The caller keeps the list and may reuse its records.</summary>
    /// <param name="list">Null, or fewer records than that, leaves the items as they are and stops the recycling.</param>
    public void RefreshItemDataList(List<ScrollItemData>? list, int itemNumber)
    {
        if (_content == null)
            return;
        _content.SizeDifference = mOriginSizeDelta;
        _content.Transform.LocalPosition = mOriginPosition;
        _itemDataList = list?.Count >= itemNumber ? list : null;
        for (int i = 0; i < items.Count; i++)
            ResetItemShow(i);
        if (_itemDataList == null)
            return;

        _startIndex = 0;
        _endIndex = items.Count - 1;
        mItemNumber = itemNumber;
        for (int i = 0; i < items.Count; i++)
            items[i].Data = i < itemNumber ? _itemDataList[i] : null;
    }

    /// <summary>Raises the item event for every item; call it after changing fields of the bound records.</summary>
    public void OnShowDataChange()
    {
        for (int i = 0; i < items.Count; i++)
            items[i].Refresh();
    }

    /// <summary>Puts the item at this position of <see cref="Layout.items"/> back into the grid slot of that position.</summary>
    public void ResetItemShow(int index)
    {
        if (index >= 0 && index < items.Count)
            Place(items[index], index % cols, new Vector2(padding.left, -padding.top) + LineStep * (index / cols));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (_content == null)
            return;
        Rect view = _scrollRect!.Rect;
        rows = (int)MathF.Ceiling(view.Width / templateWidth);
        cols = (int)MathF.Floor(view.Height / templateHeight);
        Log.Warning($"行数(rows)：{rows}    列数(cols)：{cols}");
        Initialize();
    }

    protected override void OnDestroyed()
    {
        if (_scroll != null)
            _scroll.Changed.Remove(ValueChangedCall);
    }

    protected void Initialize()
    {
        mItemNumber = 0;
        Vector2 fitting = new Vector2(_scrollRect!.Rect.Width, _scrollRect.Rect.Height) / Pitch;
        rows = (int)MathF.Ceiling(mScrollVerticalStyle ? fitting.Y : fitting.X);
        cols = (int)MathF.Floor(mScrollVerticalStyle ? fitting.X : fitting.Y);

        int lines = rows + 1, count = cols * lines;
        _content!.SizeDifference = mScrollVerticalStyle
            ? new(0, Pitch.Y * lines - padding.spacing + padding.top + padding.bottom)
            : new(Pitch.X * lines - padding.spacing + padding.left + padding.right, 0);
        mOriginPosition = _content.Transform.LocalPosition;
        mOriginSizeDelta = _content.SizeDifference;

        for (int i = 0; i < count; i++)
            CreateItem(i);
        _startIndex = 0;
        _endIndex = count - 1;
        Log.Warning($"_startIndex:{_startIndex}\t_endIndex:{_endIndex}");
        _scroll.Changed.Add(ValueChangedCall);
    }

    protected override void CreateItem(int index)
    {
        var item = Clone(ItemTemplate, _content!.Transform);
        ItemMark_HG mark = item.Get<ItemMark_HG>() ?? item.Add<ItemMark_HG>();
        mark.Rectangle.AnchorMin = Vector2.UnitY;
        mark.Rectangle.AnchorMax = Vector2.UnitY;
        mark.Rectangle.Pivot = Vector2.UnitY;
        mark.initItemCall = inititemCall;
        items.Add(mark);
        ResetItemShow(index);
        item.Transform.LocalScale = Vector3.One;
        mark.Data = null;
    }

    protected internal override void ValueChangedCall(Vector2 position)
    {
        if (_itemDataList == null || items.Count == 0)
            return;
        Vector3 content = _content!.Transform.LocalPosition;
        float towardsEnd = mScrollVerticalStyle ? content.Y - gridOldPosition.Y : gridOldPosition.X - content.X;
        gridOldPosition = content;

        if (towardsEnd > MinRecyclingMove && IsFirstLineOutOfView(content))
        {
            int missingInLastLine = cols - 1 - _endIndex % cols;
            for (int i = missingInLastLine == 0 ? cols : missingInLastLine; i > 0; i--)
                Start2End();
        }

        while (towardsEnd < -MinRecyclingMove && _startIndex >= 1 && IsLastLineOutOfView(content))
        {
            int firstColumn = _startIndex % cols;
            for (int i = firstColumn == cols - 1 ? cols : cols - firstColumn; i > 0; i--)
                End2Start();
        }
    }

    protected override void Start2End()
    {
        if (_endIndex >= mItemNumber - 1)
            return;
        _startIndex++;
        _endIndex++;
        ItemMark_HG item = items[0];
        Vector2 line = items[^1].Rectangle.AnchoredPosition;
        int column = _endIndex % cols;
        if (column == 0)
        {
            line += LineStep;
            _content!.SizeDifference += Vector2.Abs(LineStep);
        }

        items.RemoveAt(0);
        items.Add(item);
        Place(item, column, line);
        item.Data = _itemDataList![_endIndex];
    }

    protected override void End2Start()
    {
        if (_startIndex <= 0)
            return;
        ItemMark_HG item = items[^1];
        Vector2 line = items[0].Rectangle.AnchoredPosition;
        if (_startIndex % cols == 0)
            line -= LineStep;
        if (_endIndex % cols == 0)
            _content!.SizeDifference -= Vector2.Abs(LineStep);
        _startIndex--;
        _endIndex--;

        items.RemoveAt(items.Count - 1);
        items.Insert(0, item);
        Place(item, _startIndex % cols, line);
        item.Data = _itemDataList![_startIndex];
    }

    private bool IsFirstLineOutOfView(Vector3 content)
    {
        UiRectangle first = items[0].Rectangle;
        return mScrollVerticalStyle
            ? content.Y + first.AnchoredPosition.Y > first.Pivot.Y * templateHeight + padding.spacing
            : content.X + first.AnchoredPosition.X < -((1 - first.Pivot.X) * templateWidth + padding.spacing);
    }

    private bool IsLastLineOutOfView(Vector3 content)
    {
        Vector2 last = items[^1].Rectangle.AnchoredPosition;
        Rect view = _scrollRect!.Rect;
        return mScrollVerticalStyle ? content.Y + last.Y < -(view.Height + padding.spacing) : content.X + last.X > view.Width + padding.spacing;
    }

    /// <param name="line">The position of any item on the wanted line.</param>
    private void Place(ItemMark_HG item, int column, Vector2 line) => item.Rectangle.AnchoredPosition3 = mScrollVerticalStyle
        ? new(Pitch.X * column + padding.left, line.Y, 0)
        : new(line.X, -(Pitch.Y * column + padding.top), 0);
}
