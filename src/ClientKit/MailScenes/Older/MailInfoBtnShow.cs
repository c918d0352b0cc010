using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>One mail button of <see cref="mailShowUI"/>; recycled while the list scrolls.</summary>
public sealed class MailInfoBtnShow : MailCellView
{
    internal MailInfoBtnData? mMailInfoBtnData;

    /// <summary>The second, since 1970 UTC, of the last accepted click.</summary>
    internal long mLastClick;

    /// <param name="theData">Null shows an empty button.</param>
    public void setShowData(MailInfoBtnData? theData)
    {
        mMailInfoBtnData = theData;
        Show();
        OnShowDataChange();
    }

    /// <summary>Draws the record and its cached mail again.</summary>
    public void OnShowDataChange()
    {
        mLastClick = 0;
        Draw(GetMailData(), mMailInfoBtnData?.mChooseStatus == true, FormattableString.Invariant($"{mMailInfoBtnData?.mMailType}--{mMailInfoBtnData?.mId}"));
    }

    /// <summary>The cached mail of this button; null when it is gone.</summary>
    public ORVKMailData? GetMailData() =>
        mMailInfoBtnData is { } record ? MailDataCache.GetInstance().getOrvkMailData(record.mExtraType, record.mMailId) : null;

    private protected override void onFuncBtnClick()
    {
        long now = TimeHelper.ClientNowSeconds();
        if (now - mLastClick < 1)
            return;
        mLastClick = now;
        if (mailShowUI.mGlobalMailShowUI != null)
            mailShowUI.mGlobalMailShowUI.OnChooseMailBtn(GetMailData());
    }

    private protected override void ResultToggleChange(bool value)
    {
        if (mMailInfoBtnData == null)
            return;
        if (mailShowUI.mGlobalMailShowUI != null)
            mailShowUI.mGlobalMailShowUI.OnMailShowBtnSelectChange(mMailInfoBtnData.mMailId, value);
        mMailInfoBtnData.mChooseStatus = value;
    }
}
