using System.Globalization;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>What the two mail list screens share: the selection and the detail view.</summary>
public abstract class MailListScreen : StageBehaviour, IEventHandler
{
    /// <summary>The scope of SDK operations that act on the given mail ids.</summary>
    private protected const int ScopeIds = 2;

    public Label mUnreadCountText = null!;
    public Button mSelectAllBtn = null!, mReadBtn = null!, mDeleteBtn = null!;
    public SceneObject mMailBtnCellBox = null!;
    public SceneObject mShowMailDetailUI = null!;

    /// <summary>The parent of the detail rows.</summary>
    public SceneObject mMailPropertyCellBox = null!;

    /// <summary>The template of the detail rows; carries a <see cref="MailPropertyShow"/>.</summary>
    public SceneObject mMailPropertyShowObject = null!;
    public StatisticsShowUI mStatisticsShow = null!;

    // Looked up below the detail view when it first opens, unless the scene sets them.
    public Button? mColseUIBtn, mCheckTJBtn, mLockMailBtn;
    public Label? mLockMailBtnText;

    internal readonly List<SceneObject> mailPropertyRecycleList = [];

    private bool areDetailButtonsBound;

    private protected MailListScreen() { }

    /// <summary>In the order of selection; null until the first one.</summary>
    public List<string>? mSelectMailIds { get; private protected set; }

    /// <summary>The mail in the detail view; null while the view is closed.</summary>
    public ORVKMailData? mCurShowMail { get; private set; }

    private protected static ORVKStageMailSDK Sdk => ORVKStageMailSDK.Instance;

    private protected static MailDataCache Cache => MailDataCache.GetInstance();

    /// <summary>The mail types sent with the read mark of an opened mail: null or empty, which differ in the request.</summary>
    private protected abstract int[]? ReadMarkTypes { get; }

    public abstract void OnEvent(string type, object? data);

    /// <summary>Marks the mail read, unless it is, and opens its detail view. Null shows nothing.</summary>
    public virtual void OnChooseMailBtn(ORVKMailData? mailData)
    {
        if (mailData is { readStatus: false })
            Sdk.markAsRead(ScopeIds, ReadMarkTypes, [mailData.mailId]);
        RefreshMailDetailUI(mailData);
    }

    /// <summary>Adds the id to the selection, also a second time, or removes it once.</summary>
    public void OnMailShowBtnSelectChange(string mailId, bool bChoose)
    {
        mSelectMailIds ??= [];
        if (bChoose)
            mSelectMailIds.Add(mailId);
        else
            RemoveFromSelectMailIds(mailId);
    }

    /// <summary>Removes the id's first occurrence. A null or empty id clears the selection.</summary>
    public void RemoveFromSelectMailIds(string? mailId)
    {
        if (string.IsNullOrEmpty(mailId))
            mSelectMailIds?.Clear();
        else
            mSelectMailIds?.Remove(mailId);
    }

    public void CloseMailDetailUI()
    {
        mCurShowMail = null;
        mShowMailDetailUI.Active = false;
    }

    protected override void OnDestroyed() => CustomEventManager.GetInstance().RemoveEventListener(this);

    private protected static bool HasStatistics(ORVKMailData mail) => !string.IsNullOrEmpty(mail.statisticData?.statisticId);

    private protected abstract bool ShowsStatisticsButton(ORVKMailData mail);

    /// <summary>The handler of the detail view's statistics button.</summary>
    private protected abstract void CheckTJMessage();

    private protected void RefreshMailDetailUI(ORVKMailData? mailData)
    {
        if (mailData == null)
            return;
        mShowMailDetailUI.Active = true;
        mCurShowMail = mailData;

        int row = 0;
        foreach ((string label, string? text) in PropertiesOf(mailData))
            RefreshMailProperty(row++, label, text);
        for (; row < mailPropertyRecycleList.Count; row++)
            mailPropertyRecycleList[row].Active = false;

        BindDetailButtons();
        mCheckTJBtn?.SceneObject.Active = ShowsStatisticsButton(mailData);
        mLockMailBtnText?.Text = mailData.isLock ? "解锁" : "锁定";
    }

    private static IEnumerable<(string Label, string? Text)> PropertiesOf(ORVKMailData mail)
    {
        yield return ("发送者userId", mail.fromRoleId.ToString(CultureInfo.InvariantCulture));
        yield return ("接收者userId", mail.toRoleId.ToString(CultureInfo.InvariantCulture));
        yield return ("邮件Id", mail.mailId);
        yield return ("标题", mail.title);
        yield return ("正文", mail.content);
        yield return ("类型", FormattableString.Invariant($"{mail.mailType}({(mail.isSendBoxMail() ? "发件箱" : "非发件箱")}邮件)"));
        yield return ("锁定状态", mail.isLock ? "已锁定" : "未锁定");
        yield return ("创建时间", TimeHelper.GetMailTime(mail.createTime));
        yield return ("更新时间", TimeHelper.GetMailTime(mail.updateTime));
        yield return ("奖励状态", mail.rewardTaken ? "已奖励" : "未奖励");
        if (HasStatistics(mail))
            yield return ("统计结束时间", TimeHelper.GetMailTime(mail.statisticData!.timeout));
        yield return ("奖励信息", mail.reward);
    }

    private void RefreshMailProperty(int index, string label, string? text) =>
        mailPropertyRecycleList.Reuse(index, mMailPropertyShowObject, mMailPropertyCellBox).Get<MailPropertyShow>()!.SetPropertyDescrible(label, text);

    private void BindDetailButtons()
    {
        if (areDetailButtonsBound)
            return;
        areDetailButtonsBound = true;
        mColseUIBtn ??= mShowMailDetailUI.Child<Button>("closeBtn");
        mCheckTJBtn ??= mShowMailDetailUI.Child<Button>("TJBtn");
        mLockMailBtn ??= mShowMailDetailUI.Child<Button>("lockBtn");
        mLockMailBtnText ??= mLockMailBtn?.SceneObject.Child<Label>("Text");
        mColseUIBtn?.Clicked.Add(CloseMailDetailUI);
        mCheckTJBtn?.Clicked.Add(CheckTJMessage);
        mLockMailBtn?.Clicked.Add(LockCurShowMail);
    }

    // The view changes only when the result arrives.
    private void LockCurShowMail()
    {
        if (mCurShowMail == null)
            return;
        if (mCurShowMail.isLock)
            Sdk.unlockMail([mCurShowMail.mailId]);
        else
            Sdk.lockMail([mCurShowMail.mailId]);
    }
}
