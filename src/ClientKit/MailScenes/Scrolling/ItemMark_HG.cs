using Engine.Scene;
using Engine.Ui;

namespace CustomScrollR;

/// <summary>Sits on every item of a recycling list and holds the record that the item currently shows.</summary>
public class ItemMark_HG : StageBehaviour
{
    [NotStored]
    public ScrollItemData? data;

    /// <summary>The layout replaces this with its own event, which all its items share.</summary>
    public InitItemCall initItemCall = new();

    internal int _index;
    internal UiRectangle? _rect;

    /// <summary>The record's id at the last <see cref="Init"/>; -1 without a record.</summary>
    public int Index => _index;

    /// <summary>Setting it raises the item event.</summary>
    public ScrollItemData? Data
    {
        get => data;
        set
        {
            data = value;
            Init();
        }
    }

    internal UiRectangle Rectangle => _rect ??= SceneObject.Get<UiRectangle>()!;

    public virtual void Init()
    {
        _index = data?.mId ?? -1;
        initItemCall.Invoke(Rectangle, data);
    }

    /// <summary>Raises the item event again with the current record.</summary>
    public virtual void Refresh() => initItemCall.Invoke(Rectangle, data);

    /// <summary>Replaces all listeners of the item event; null changes nothing.</summary>
    public void AddSingleListener(Action<UiRectangle, ScrollItemData?>? callback)
    {
        if (callback == null)
            return;
        initItemCall.Clear();
        initItemCall.Add(callback);
    }
}
