using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>What the mail buttons of the two list screens share: their controls and how a mail is drawn on them.</summary>
public abstract class MailCellView : StageBehaviour
{
    public Button mFuncBtn = null!;
    public Toggle mSelectState = null!;
    public Label mReadLabel = null!, mLockLabel = null!, mTimeLabel = null!, mTypeText = null!, mMailIdText = null!, mTopOrderLabel = null!;

    private bool isBound;

    private protected MailCellView() { }

    /// <summary>Hides the button.</summary>
    public void ResetMe() => this.HideItem();

    private protected abstract void onFuncBtnClick();

    private protected abstract void ResultToggleChange(bool value);

    /// <summary>Activates the button and binds its handlers, once however often it is given new data.</summary>
    private protected void Show()
    {
        SceneObject.Active = true;
        if (isBound)
            return;
        isBound = true;
        mFuncBtn.Clicked.Add(onFuncBtnClick);
        mSelectState.Changed.Add(ResultToggleChange);
    }

    /// <param name="mail">Null empties all texts.</param>
    private protected void Draw(ORVKMailData? mail, bool isChosen, string typeText)
    {
        // Silently: a recycled item must not report its new mail as selected a second time.
        mSelectState.SetSilently(isChosen);
        mReadLabel.Text = mail == null ? "" : mail.readStatus ? "已读" : "未读";
        mLockLabel.Text = mail == null ? "" : mail.isLock ? "已锁" : "未锁";
        mTimeLabel.Text = mail == null ? "" : TimeHelper.GetMailTime(mail.createTime);
        mTypeText.Text = mail == null ? "" : typeText;
        mMailIdText.Text = mail?.mailId;
        mTopOrderLabel.Text = mail is { order: > 0 } ? $"顶{mail.order}" : "";
    }
}
