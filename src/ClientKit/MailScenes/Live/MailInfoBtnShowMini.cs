/*
 * Draws one mail of the live list and turns clicks on it into SDK calls. MailListMini fills the
 * cell through setShowData and later redraws it through RefreshData, which keeps the choice made
 * so far. Clicks and toggle changes are reported back through the static
 * MailListMini.mMailListMiniUI, which is null when no list screen runs, so each use checks it.
 */
using System.Globalization;
using Engine.Application;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>One cell of <see cref="MailListMini"/>.</summary>
public sealed class MailInfoBtnShowMini : MailCellView
{
    internal MailInfoBtnMiniData mMailInfoBtnData = new();

    /// <param name="index">The mail's position in its result; not shown.</param>
    public void setShowData(int index, ORVKMailData mail, bool chooseStatus)
    {
        mMailInfoBtnData = new();
        mMailInfoBtnData.RefreshMailBtnData(mail, chooseStatus);
        Show();
        RefreshData(mail);
    }

    public void RefreshData(ORVKMailData mail)
    {
        mMailInfoBtnData.mMailData = mail;
        Draw(mail, mMailInfoBtnData.mChooseStatus, mail.mailType.ToString(CultureInfo.InvariantCulture));
    }

    // A mail without content only fetches it; the next click opens it.
    private protected override void onFuncBtnClick()
    {
        ORVKStageMailSDK sdk = ORVKStageMailSDK.Instance;
        ORVKMailData mail = mMailInfoBtnData.mMailData;
        // Sent on every click, also on the one that only fetches the content.
        sdk.markAsRead(scope: 0, mailTypes: null, [mail.mailId]);
        if (string.IsNullOrEmpty(mail.content))
        {
            // The reply arrives as OnGetMailContent, where MailListMini writes the content into
            // this same mail object.
            sdk.GetMailContent([mail.mailId]);
            return;
        }

        sdk.GetMailData([mail.mailId]);
        Log.Info("正文= " + mail.content);
        if (MailListMini.mMailListMiniUI != null)
            MailListMini.mMailListMiniUI.OnChooseMailBtn(mail);
    }

    private protected override void ResultToggleChange(bool value)
    {
        if (MailListMini.mMailListMiniUI != null)
            MailListMini.mMailListMiniUI.OnMailShowBtnSelectChange(mMailInfoBtnData.mMailData.mailId, value);
        mMailInfoBtnData.mChooseStatus = value;
    }
}
