using Engine.Ui;
using Package.Runtime.DebugDemo;

namespace CustomScrollR;

/// <summary>The recycling list of page buttons. The scene binds <see cref="InitItem"/> to <see cref="Layout.inititemCall"/>.</summary>
public sealed class MailTypeBtnGridLayout : HVLayout
{
    public void InitItem(UiRectangle rect, ScrollItemData? data)
    {
        MailTypeBtnShow? view = rect.SceneObject.Get<MailTypeBtnShow>();
        if (data == null)
            view?.ResetMe();
        else
            view?.setShowData(data as MailTypeBtnData);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        inititemCall.Clear();
    }
}
