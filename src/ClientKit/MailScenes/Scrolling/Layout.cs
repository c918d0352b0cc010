using System.Numerics;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;

namespace CustomScrollR;

/// <summary>
/// Base of the recycling lists; sits on a scroll view's content. It reads its fields in the creation hook, so set them while the object is
/// inactive. The content's parent needs its pivot at the top left, and the scroll view needs <see cref="ScrollView.Overshoot"/>.
/// </summary>
public class Layout : StageBehaviour
{
    public InitItemCall inititemCall = new();
    public bool mScrollVerticalStyle;
    public SceneObject ItemTemplate = null!;
    public ScrollView _scroll = null!;
    public Padding padding = new();

    /// <summary>In display order.</summary>
    public readonly List<ItemMark_HG> items = [];

    // The record indexes of the first and the last item.
    protected internal int _startIndex, _endIndex;
    protected internal float templateWidth, templateHeight;
    protected internal UiRectangle? _content, _scrollRect;
    protected internal List<ScrollItemData>? _itemDataList;

    protected override void OnCreated()
    {
        if (ItemTemplate == null || ItemTemplate.Get<UiRectangle>() is not { } template)
        {
            Log.Error("Item模板上没有UiRectangle组件，Item模板必须是UI模板", this);
            return;
        }

        templateWidth = template.Rect.Width;
        templateHeight = template.Rect.Height;
        _content = SceneObject.Get<UiRectangle>();
        _scrollRect = _scroll.SceneObject.Get<UiRectangle>();
        if (_content == null)
            return;
        _content.AnchorMin = mScrollVerticalStyle ? Vector2.UnitY : Vector2.Zero;
        _content.AnchorMax = mScrollVerticalStyle ? Vector2.One : Vector2.UnitY;
        _content.Pivot = Vector2.UnitY;
    }

    /// <summary>Called when the scroll view has moved.</summary>
    protected internal virtual void ValueChangedCall(Vector2 position) { }

    /// <summary>Moves the first item behind the last.</summary>
    protected virtual void Start2End() { }

    /// <summary>Moves the last item before the first.</summary>
    protected virtual void End2Start() { }

    protected virtual void CreateItem(int index) { }

    [Stored]
    public sealed class Padding
    {
        public int top, left, right, bottom;

        /// <summary>Between neighbouring items, in both directions.</summary>
        public int spacing;
    }
}
