/*
 * Keeps the cells of the live mail list in step with the SDK's result events. Queries, pushes and
 * locked lists all go through _setMailList, which adds unknown mails, redraws known ones and puts
 * the cells in order; replies to commands change or remove single mails through ChangeMail and
 * RemoveMails. The buttons only send commands, and the list changes when the reply comes back
 * through OnEvent. Selected ids live in mSelectMailIds, which stays null until a first selection.
 */
using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Plugins.ORVKStageMailSDK;

/// <summary>
/// The mail list of the live test scene: one cell per mail, never recycled. Here <see cref="MailListScreen.mSelectAllBtn"/> does not select:
/// it deletes all read mails on the service.
/// </summary>
public sealed class MailListMini : MailListScreen
{
    /// <summary>The engine log line with the result of the upload test starts with this.</summary>
    public const string UploadLogPrefix = "UploadTest : ";

    private const long LockedListFromTime = 1755489419058;
    /// <summary>
    /// In _setMailList this order puts new mails in front; any other value appends them.
    /// </summary>
    private const int Newer = 1;

    /// <summary>The running screen, or null.</summary>
    public static MailListMini? mMailListMiniUI;

    /// <summary>The template of the cells; carries a <see cref="MailInfoBtnShowMini"/>.</summary>
    public SceneObject MailInfoShow = null!;
    public Button lockMail = null!, updateLockMailList = null!, unlockMail = null!, uploadTest = null!;

    /// <summary>
    /// The two dictionaries and _orderedKeys hold the same ids: _setMailList adds to all three and
    /// RemoveMails removes from all three. An id missing from one of them would make the lookups in
    /// CellOf or in the ordering loop throw.
    /// </summary>
    internal readonly Dictionary<string, SceneObject> _cellObj = [];
    internal readonly Dictionary<string, ORVKMailData> _cellInfo = [];
    internal readonly List<string> _orderedKeys = [];

    /// <summary>The types that the unread count and "delete all read" cover.</summary>
    internal readonly int[] _typeList = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
    /// <summary>
    /// Null until the first unread count arrives; ShowUnreadCount then shows zero.
    /// </summary>
    internal Dictionary<int, int>? _redData;

    private protected override int[]? ReadMarkTypes => [];

    // Replies to refused commands lack their data and lists, and are delivered all the same.
    public override void OnEvent(string type, object? data)
    {
        switch (type)
        {
            case CustomEventType.OnRedPointCount:
                _redData = data as Dictionary<int, int>;
                ShowUnreadCount();
                break;
            case CustomEventType.OnQueryMailListResult when data is SerializableConfig.ORVKQueryMailListInfo page:
                _setMailList(page.mailList, page.order);
                break;
            case CustomEventType.OnQueryMailListLockResult when data is SerializableConfig.ORVKQueryMailListLockInfo locked:
                _setMailList(locked.mailList, order: 0);
                break;
            case CustomEventType.OnNotifyMailUpdate when data is ORVKMailUpdateResult update:
                _setMailList(update.mailList, Newer);
                break;
            case CustomEventType.OnNotifyGameMarkAsRead when data is SerializableConfig.OperationResponse read:
                // A refused command has no data, and the empty fallback turns the loop into a
                // no-op.
                foreach (string mailId in read.data?.succList ?? [])
                    ChangeMail(mailId, mail => mail.readStatus = true);
                break;
            case CustomEventType.OnLockMailResult when data is SerializableConfig.OperationResponse locking:
                // The new lock state comes from the reply, so one case serves both locking and
                // unlocking. ChangeMail returns null for a mail without a cell, and that null is
                // passed on to the detail view.
                foreach (string mailId in locking.data?.succList ?? [])
                    RefreshMailDetailUI(ChangeMail(mailId, mail => mail.isLock = locking.isLock));
                break;
            case CustomEventType.OnNotifyGameDeleteMail:
                // Takes the data unchecked, because two reply types come under this name and the
                // method tells them apart.
                OnReadMailsDeleted(data);
                break;
            case CustomEventType.OnNotifyGameDeleteIdsMail:
                Log.Info("删除指定邮件!");
                RemoveMails((data as SerializableConfig.DeleteMailIdsResponse)?.data?.delSuccList ?? []);
                break;
            case CustomEventType.OnGetMailContent:
                Log.Info("获取邮件正文回调!");
                foreach ((string mailId, string content) in (data as MailResultContent)?.data ?? [])
                    ChangeMail(mailId, mail => mail.content = content);
                break;
        }
    }

    protected override void OnStarted()
    {
        this.ListenTo(
            CustomEventType.OnTifySDKInitFinish, CustomEventType.OnRedPointCount, CustomEventType.OnQueryMailListResult,
            CustomEventType.OnNotifyGameMarkAsRead, CustomEventType.OnLockMailResult, CustomEventType.OnNotifyMailUpdate,
            CustomEventType.OnNotifyGameDeleteMail, CustomEventType.OnNotifyGameDeleteIdsMail, CustomEventType.OnQueryMailListLockResult,
            CustomEventType.OnGetMailContent);
        mMailListMiniUI = this;

        mSelectAllBtn.Bind(() => Sdk.DeleteMail(_typeList, mark: null));
        // Reading and deleting clear the selection once sent; locking and unlocking keep it, so
        // the next command can use the same mails.
        BindToSelection(mReadBtn, ids => Sdk.markAsRead(scope: 0, mailTypes: null, ids), clearsSelection: true);
        BindToSelection(mDeleteBtn, ids => Sdk.deleteMailIds(ids), clearsSelection: true);
        BindToSelection(lockMail, ids => Sdk.lockMail(ids), clearsSelection: false);
        BindToSelection(unlockMail, ids => Sdk.unlockMail(ids), clearsSelection: false);
        updateLockMailList.Bind(() => Sdk.QueryLockedMailList(needMailContent: false, LockedListFromTime, count: 10, order: Newer, mark: ""));
        uploadTest.Clicked.Add(UploadTestFile);
        ShowUnreadCount();
    }

    protected override void OnDestroyed()
    {
        // A newer screen may have taken the static field already, and clearing it then would cut
        // that screen off from its cells.
        if (ReferenceEquals(mMailListMiniUI, this))
            mMailListMiniUI = null;
        base.OnDestroyed();
    }

    private protected override bool ShowsStatisticsButton(ORVKMailData mail) => false;

    private protected override void CheckTJMessage()
    {
        if (mCurShowMail == null)
            return;
        // A mail whose statistics the cache reports as awaiting a reply opens the form at once;
        // for any other mail the statistics are requested from the service.
        if (Cache.bNeedReplyStatistic(mCurShowMail))
            mStatisticsShow.SetMailStatisticsMessage(mCurShowMail, null);
        else
            Sdk.GetMailStatisticInfo(mCurShowMail.mailId);
    }

    internal void _setMailList(IEnumerable<ORVKMailData>? mails, int order)
    {
        // With the keys [a, b], a Newer result [c, d] gives [d, c, a, b], because each new mail is
        // inserted at the front in turn; any other order gives [a, b, c, d]. A mail that already
        // has a cell keeps its place and is only redrawn, so a repeated result adds nothing.
        foreach ((int index, ORVKMailData mail) in mails.Present().Index())
        {
            if (!_cellObj.ContainsKey(mail.mailId))
            {
                _cellObj[mail.mailId] = Clone(MailInfoShow, mMailBtnCellBox.Transform);
                _orderedKeys.Insert(order == Newer ? 0 : _orderedKeys.Count, mail.mailId);
            }

            _cellInfo[mail.mailId] = mail;
            CellOf(mail.mailId).setShowData(index, mail, mSelectMailIds?.Contains(mail.mailId) == true);
        }

        // In ascending order, so that no move disturbs an earlier one. Cells destroyed in this frame end up behind all others.
        for (int i = 0; i < _orderedKeys.Count; i++)
        {
            Transform cell = _cellObj[_orderedKeys[i]].Transform;
            // Moves only the cells that are out of place; after step i the first i + 1 children
            // match the keys.
            if (!ReferenceEquals(mMailBtnCellBox.Transform.Child(i), cell))
                cell.ChildIndex = i;
        }
    }

    private static void UploadTestFile() => Sdk.UploadFileBytesForGame(
        "Hello, this is a test file from Stage!"u8.ToArray(), "test.txt", "message-test", result => Log.Info(UploadLogPrefix + result.ToJson()));

    private MailInfoBtnShowMini CellOf(string mailId) => _cellObj[mailId].Get<MailInfoBtnShowMini>()!;

    /// <returns>The changed mail; null when it has no cell.</returns>
    private ORVKMailData? ChangeMail(string? mailId, Action<ORVKMailData> change)
    {
        if (mailId == null || !_cellInfo.TryGetValue(mailId, out ORVKMailData? mail))
            return null;
        change(mail);
        CellOf(mailId).RefreshData(mail);
        return mail;
    }

    private void OnReadMailsDeleted(object? reply)
    {
        Log.Info("删除全部已读！");
        // The live client and the local store answer with different types under one event name.
        // When the data is neither, the code stays null, differs from success and nothing is
        // removed.
        string? retCode = (reply as SerializableConfig.DeleteMailResponse)?.retCode ?? (reply as MailResultCmdDeleteMailReceiveData)?.retCode;
        if (retCode == ORVKSDKConstant.RETURN_CODE_SUCCESS)
            RemoveMails(_cellInfo.Values.Where(mail => mail is { readStatus: true, isLock: false, rewardTaken: true }).Select(mail => mail.mailId));
    }

    private void RemoveMails(IEnumerable<string> mailIds)
    {
        // Copying into a set finishes the enumeration before the loop changes _cellInfo, over
        // which OnReadMailsDeleted passes a lazy query. It also drops null and duplicate ids.
        HashSet<string> removed = [.. mailIds.OfType<string>()];
        foreach (string mailId in removed)
        {
            _cellInfo.Remove(mailId);
            if (_cellObj.Remove(mailId, out SceneObject? cell))
                Destroy(cell);
        }

        _orderedKeys.RemoveAll(removed.Contains);
    }

    // Before the first selection the button sends nothing; after it, also an empty selection.
    private void BindToSelection(Button button, Action<string[]> send, bool clearsSelection) => button.Bind(() =>
    {
        if (mSelectMailIds == null)
            return;
        // The command gets its own array, so clearing the set below does not empty what was sent.
        send([.. mSelectMailIds]);
        if (!clearsSelection)
            return;
        // A selected mail may have lost its cell in the meantime, and CellOf would throw for it.
        foreach (string mailId in mSelectMailIds.Where(_cellObj.ContainsKey))
            CellOf(mailId).mMailInfoBtnData.mChooseStatus = false;
        mSelectMailIds.Clear();
    });

    /// <summary>
    /// Summed as long, because an int Sum throws on overflow. Types outside _typeList are ignored
    /// and missing ones count as zero: {1: 3, 2: 4, 1000: 5} shows 7.
    /// </summary>
    private void ShowUnreadCount() => mUnreadCountText.Text = $"未读:{_typeList.Sum(type => (long)(_redData?.GetValueOrDefault(type) ?? 0))}";
}
