using CustomScrollR;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>The mail list of the older test scene: the pages of <see cref="MailDataCache"/> and the chosen page's mails, in two recycling lists.</summary>
public sealed class mailShowUI : MailListScreen
{
    /// <summary>The running screen, or null.</summary>
    public static mailShowUI? mGlobalMailShowUI;

    public SceneObject mMailTypeCellBox = null!;
    public Label mAllcountText = null!;

    // The records only ever grow in number and are reused by index.
    internal readonly List<ScrollItemData> mailTypeRecycleList = [], mailBtnRecycleList = [];

    private int shownCount;

    // Null until the screen is first activated.
    internal MailTypeBtnGridLayout? mMailTypeCellBoxLayout;
    internal MailInfoBtnGridLayout? mMailBtnCellBoxLayout;

    private protected override int[]? ReadMarkTypes => null;

    private static int ChosenPage => MailTypeBtnData.mChooseMailType;

    public override void OnEvent(string type, object? data)
    {
        switch (type)
        {
            case CustomEventType.RefreshMailDetaiUI:
                RefreshMailDetailUI(data as ORVKMailData);
                break;
            case CustomEventType.OnNotifyGameMailStatisticsMessage when mCurShowMail != null:
                mStatisticsShow.SetMailStatisticsMessage(mCurShowMail, data as ORVKStatisticsMessage);
                break;
            case CustomEventType.RefreshMailListUI:
                RefreshMailListUI();
                break;
            case CustomEventType.RefreshMailTypeUI:
                RefreshMailTypeUI();
                break;
        }
    }

    /// <param name="refreshUI">Rebuilds the page buttons and chooses the first page; otherwise only the counts change.</param>
    public void OnNotifyGameMailTypeList(bool refreshUI)
    {
        if (refreshUI)
            RefreshMailTypeUI();
        RefreshCount(ChosenPage);
    }

    public void onQueryMailsCallBack(int mailType)
    {
        if (mailType == ChosenPage)
            RefreshMailListUI();
    }

    public void onQueryLockedMailsCallBack() => onQueryMailsCallBack(ORVKStageMailSDK.mLockedMailType);

    public void onMailUpdateCallBack(List<ORVKMailData>? mailList)
    {
        onDeleteMailCallBack([.. mailList.Present().Where(mail => mail.isDel).Select(mail => mail.mailId)]);
        if (mailList.Present().Any(mail => mail.mailType == ChosenPage || Cache.IsSpecialPage(ChosenPage)))
            RefreshMailListUI();
        RefreshMailDetailUI(mailList.Present().LastOrDefault(mail => mail.mailId == mCurShowMail?.mailId));
    }

    /// <param name="mailList">The ids of the deleted mails.</param>
    public void onDeleteMailCallBack(List<string>? mailList)
    {
        if (mailList is null or [])
            return;
        HashSet<string> deleted = [.. mailList];
        if (mCurShowMail != null && deleted.Contains(mCurShowMail.mailId))
            CloseMailDetailUI();
        mSelectMailIds?.RemoveAll(deleted.Contains);
        RefreshMailListUI();
    }

    public void OnQueryGameMailDetailInfo(ORVKMailData? theData)
    {
        if (mCurShowMail == null || mCurShowMail.mailId != theData?.mailId)
            return;
        mCurShowMail.content = theData.content;
        RefreshMailDetailUI(mCurShowMail);
    }

    /// <summary>Clears the selection, lists the page's mails that are known and asks for its next ones.</summary>
    /// <param name="whenInit">The caller has set the chosen page and draws the page buttons itself.</param>
    public void OnChooseMailType(int mailType, bool whenInit)
    {
        if (!whenInit)
        {
            MailTypeBtnData.mChooseMailType = mailType;
            mMailTypeCellBoxLayout?.OnShowDataChange();
        }

        RemoveFromSelectMailIds(null);
        bool isLockedPage = mailType == ORVKStageMailSDK.mLockedMailType;
        mSelectAllBtn.SceneObject.Active = !isLockedPage;
        mDeleteBtn.SceneObject.Active = !isLockedPage;
        mReadBtn.SceneObject.Active = !Cache.IsSpecialPage(mailType);
        RefreshMailListUI();
        if (isLockedPage)
        {
            Sdk.queryTopOrderMailListMarks([mailType], mark: "");
            Sdk.queryLockedMailList(50);
        }
        else
        {
            Sdk.queryMailListBeforeTimeMarks([mailType], count: 100, mark: "11", bGetTopOrderMail: true);
        }
    }

    /// <summary>Opens the detail view at once; a missing content is filled in when it arrives.</summary>
    public override void OnChooseMailBtn(ORVKMailData? mailData)
    {
        if (mailData != null && string.IsNullOrEmpty(mailData.content))
            Sdk.queryMailDetailInfo(mailData.mailId, roleId: 0);
        base.OnChooseMailBtn(mailData);
    }

    /// <summary>Hides the screen and forgets its page, its selection and the shown mail.</summary>
    public void ResetMe()
    {
        SceneObject.Active = false;
        CloseMailDetailUI();
        RemoveFromSelectMailIds(null);
        shownCount = 0;
        MailTypeBtnData.mChooseMailType = ORVKStageMailSDK.mLockedMailType;
        mMailTypeCellBoxLayout?.RefreshItemDataList(null, 0);
        mMailBtnCellBoxLayout?.RefreshItemDataList(null, 0);
        mStatisticsShow.ResetMe();
    }

    // The screen is used inside the call that first activates it, before its start hook.
    protected override void OnCreated()
    {
        mMailTypeCellBoxLayout = mMailTypeCellBox.Get<MailTypeBtnGridLayout>();
        mMailBtnCellBoxLayout = mMailBtnCellBox.Get<MailInfoBtnGridLayout>();
        mGlobalMailShowUI = this;
    }

    protected override void OnStarted()
    {
        if (mMailPropertyCellBox.Get<GridLayout>() is { } grid && mMailPropertyShowObject.Get<UiRectangle>() is { } row)
            grid.CellSize = new(row.Rect.Width, row.Rect.Height);
        CloseMailDetailUI();
        mSelectAllBtn.Clicked.Add(OnClickSelectAllBtn);
        mReadBtn.Clicked.Add(OnClickReadBtn);
        mDeleteBtn.Clicked.Add(OnClickDeleteBtn);
        this.ListenTo(
            CustomEventType.RefreshMailDetaiUI, CustomEventType.RefreshMailListUI, CustomEventType.RefreshMailTypeUI,
            CustomEventType.OnNotifyGameMailStatisticsMessage);
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(mGlobalMailShowUI, this))
            mGlobalMailShowUI = null;
        base.OnDestroyed();
    }

    private protected override bool ShowsStatisticsButton(ORVKMailData mail) => HasStatistics(mail);

    private protected override void CheckTJMessage()
    {
        if (mCurShowMail != null && Cache.bNeedReplyStatistic(mCurShowMail))
            mStatisticsShow.SetMailStatisticsMessage(mCurShowMail, null);
    }

    private void RefreshMailTypeUI()
    {
        if (!SceneObject.Active)
            return;
        int[] pages = [.. Cache.GetMailTypeToMailList().Keys];
        if (pages is [var first, ..])
        {
            MailTypeBtnData.mChooseMailType = first;
            OnChooseMailType(first, whenInit: true);
        }

        for (int i = 0; i < pages.Length; i++)
        {
            if (i == mailTypeRecycleList.Count)
                mailTypeRecycleList.Add(new MailTypeBtnData(i));
            (mailTypeRecycleList[i] as MailTypeBtnData)?.RefreshMailBtnData(i, pages[i]);
        }

        mMailTypeCellBoxLayout?.RefreshItemDataList(mailTypeRecycleList, pages.Length);
    }

    private void RefreshMailListUI()
    {
        if (!SceneObject.Active)
            return;
        RefreshCount(ChosenPage);
        List<ORVKMailData> mails = Cache.GetMailListByType(ChosenPage);
        HashSet<string> selected = [.. mSelectMailIds ?? []];
        foreach ((int i, ORVKMailData mail) in mails.Index())
        {
            if (i == mailBtnRecycleList.Count)
                mailBtnRecycleList.Add(new MailInfoBtnData(i));
            (mailBtnRecycleList[i] as MailInfoBtnData)?.RefreshMailBtnData(i, mail.mailId, mail.mailType, ChosenPage, selected.Contains(mail.mailId));
        }

        shownCount = mails.Count;
        mMailBtnCellBoxLayout?.RefreshItemDataList(mailBtnRecycleList, shownCount);
    }

    private void RefreshCount(int mailType)
    {
        mAllcountText.Text = $"总数:{Cache.GetMailListByType(mailType).Count}";
        mUnreadCountText.Text = $"未读:{Cache.GetMailUnreadCountByType(mailType)}";
    }

    // Only the mails in view have a toggle, so the ids come from the listed records. The cache may hold more by now.
    private void OnClickSelectAllBtn()
    {
        if (shownCount == 0)
            return;
        List<MailInfoBtnData> shown = [.. mailBtnRecycleList.Take(shownCount).OfType<MailInfoBtnData>()];
        mSelectMailIds = [.. shown.Select(record => record.mMailId).Distinct()];
        shown.ForEach(record => record.mChooseStatus = true);
        mMailBtnCellBoxLayout?.OnShowDataChange();
    }

    private void OnClickReadBtn()
    {
        if (mSelectMailIds is [_, ..])
            Sdk.markAsRead(ScopeIds, mailTypes: null, [.. mSelectMailIds]);
    }

    // Through the local store: the live client's delete would leave the mails in the database and in the list.
    private void OnClickDeleteBtn()
    {
        if (mSelectMailIds is [_, ..])
            MailController.getInstance().DeleteMail(ScopeIds, [], [.. mSelectMailIds], excludeUnread: false, excludeLocked: true, excludeReward: false);
    }
}
