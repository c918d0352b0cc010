using Engine.Ui;
using Package.Runtime.DebugDemo;

namespace CustomScrollR;

/// <summary>The recycling list of mail buttons. The scene binds <see cref="InitItem"/> to <see cref="Layout.inititemCall"/>.</summary>
public sealed class MailInfoBtnGridLayout : HVLayout
{
    public void InitItem(UiRectangle rect, ScrollItemData? data)
    {
        MailInfoBtnShow? view = rect.SceneObject.Get<MailInfoBtnShow>();
        if (data == null)
            view?.ResetMe();
        else
            view?.setShowData(data as MailInfoBtnData);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        inititemCall.Clear();
    }
}
