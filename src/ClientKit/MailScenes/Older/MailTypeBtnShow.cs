using System.Globalization;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>One page button of <see cref="mailShowUI"/>.</summary>
public sealed class MailTypeBtnShow : StageBehaviour
{
    public Button mFuncBtn = null!;
    public Label? mBtnText;

    /// <summary>Marks the chosen page.</summary>
    public SceneObject mSelectPanel = null!;

    internal MailTypeBtnData? mMailTypeBtnData;

    /// <param name="theData">Null hides the button.</param>
    public void setShowData(MailTypeBtnData? theData)
    {
        mMailTypeBtnData = theData;
        SceneObject.Active = theData != null;
        if (theData == null)
            return;
        int page = theData.mMailType;
        mBtnText?.Text = page == ORVKStageMailSDK.mLockedMailType ? "lockPage"
            : page == ORVKStageMailSDK.mSendBoxMailType ? "sendboxPage"
            : page.ToString(CultureInfo.InvariantCulture);
        bool isChosen = page == MailTypeBtnData.mChooseMailType;
        mFuncBtn.Interactable = !isChosen;
        mSelectPanel.Active = isChosen;
    }

    /// <summary>Hides the button.</summary>
    public void ResetMe() => this.HideItem();

    // Not in the start hook, which comes after setShowData has marked the first page.
    protected override void OnCreated() => mSelectPanel.Active = false;

    protected override void OnStarted() => mFuncBtn.Clicked.Add(onFuncBtnClick);

    private void onFuncBtnClick()
    {
        if (mailShowUI.mGlobalMailShowUI != null && mMailTypeBtnData != null)
            mailShowUI.mGlobalMailShowUI.OnChooseMailType(mMailTypeBtnData.mMailType, whenInit: false);
    }
}
