/*
 * Connects the function buttons to forms and SDK calls, and the result events to the log box, the
 * cache and the list screen. OnHandleFunction closes open forms and checks the start state, then
 * Run opens a form or calls the SDK directly. Several functions share one form, so
 * mEfEnumFunctionType keeps the choice until StartOperatingMail reads it. Results come back later
 * through OnEvent, where PassToList checks the data and updates the list before it is logged. The
 * static openScreens tells which destroyed screen is the last one and has to switch the local
 * store off.
 */
using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Plugins.ORVKStageMailSDK;

namespace Package.Runtime.DebugDemo;

/// <summary>
/// The test screen of the older mail API. While it exists, starting the mail SDK also starts the local store.
/// It writes every result into its log box and drives the list screen <see cref="mailShowUI"/>.
/// </summary>
public sealed class SimpleUIShow() : MailFunctionScreen(appId: "600010", userId: "1179663", serverType: 0)
{
    // A screen that is reopened exists before the closed one is destroyed.
    private static readonly HashSet<SimpleUIShow> openScreens = [];

    /// <summary>
    /// Also decides which functions use the shared operating form: Run opens it for exactly these
    /// keys. A new entry here needs a matching case in Operate, or submitting the form does
    /// nothing.
    /// </summary>
    private static readonly Dictionary<EnumFunctionType, string> operateTips = new()
    {
        [EnumFunctionType.EFT_LockMail] = "输入要锁定的邮件Id,多个的话用逗号隔开",
        [EnumFunctionType.EFT_UnlockMail] = "输入要解锁的邮件Id,多个的话用逗号隔开",
        [EnumFunctionType.EFT_markAsRead] = "输入要读取的邮件Id,多个的话用逗号隔开",
        [EnumFunctionType.EFT_DeleteMail] = "输入要删除的邮件Id,多个的话用逗号隔开",
        [EnumFunctionType.EFT_GetUnRewardMail] = "输入要查询的未领奖的邮件类型,多个的话用逗号隔开",
    };

    /// <summary>Carries <see cref="mailShowUI"/>; inactive until the first type list arrives.</summary>
    public SceneObject mMailShowUI = null!;
    /// <summary>
    /// Both are required, unlike the optional objects below: onCloseSubUI hides them without a null
    /// check.
    /// </summary>
    public SceneObject mGetMailListUI = null!, mOperatingMailUI = null!;

    // Optional. The screen only ever hides the first two, and doesn't touch the others.
    public SceneObject? mGetMailInfoUI, pcUI, mCellBox, originObject;

    // Looked up by child name when their form first opens, unless the scene sets them.
    public TextField? mMailTypeInput, mMailCountInput, mMailIdInput;
    public Label? mOperateTip;

    /// <summary>
    /// Filled by the List property on first use; read that property instead, as this field may
    /// still be null.
    /// </summary>
    internal mailShowUI? mMailShowUICom;

    /// <summary>The function whose form was opened last.</summary>
    internal EnumFunctionType mEfEnumFunctionType;

    /// <summary>
    /// The set is static and would otherwise carry its screens over when the app ends and starts
    /// again in the same process.
    /// </summary>
    static SimpleUIShow() => App.Ended += openScreens.Clear;

    private mailShowUI List => mMailShowUICom ??= mMailShowUI.Get<mailShowUI>()!;

    public override void OnHandleFunction(EnumFunctionType fType)
    {
        mShowTextContent.Text = "";
        onCloseSubUI();
        mLastClick = 0;
        bool isStarted = Sdk.IsInited();
        if (fType == EnumFunctionType.EFT_StartMail && isStarted)
            ShowLogContent(AlreadyStarted);
        else if (fType != EnumFunctionType.EFT_StartMail && !(isStarted && MailController.getInstance().GetInited()))
            ShowLogContent(NotStarted);
        else
            Run(fType);
    }

    public override void onCloseSubUI()
    {
        // Hides the forms of the base screen; the lines below add those that only this screen has.
        base.onCloseSubUI();
        mGetMailInfoUI?.Active = false;
        mGetMailListUI.Active = false;
        mOperatingMailUI.Active = false;
    }

    /// <summary>Hides the forms and empties the list screen and the cache.</summary>
    public void onFinishMail()
    {
        // Run calls this after destroying the SDK. The list and the cache are emptied together,
        // since the list's buttons look their mails up in the cache.
        onCloseSubUI();
        List.ResetMe();
        MailDataCache.GetInstance().ResetMe();
    }

    public override void OnEvent(string type, object? data)
    {
        switch (type)
        {
            case CustomEventType.OnNotifyGameMailTypeList or CustomEventType.OnNotifyGameMailListBeforeTimeMarks or CustomEventType.OnNotifyLockedMailList
                or CustomEventType.OnNotifyMailUpdate or CustomEventType.OnNotifyGameMailDetailInfo:
                if (PassToList(type, data))
                    ShowResult(type, data);
                else
                    ORVKMailSDKLog.LogError(type + " data is NULL", showDebug: true, bDot: true);
                break;
            case CustomEventType.OnNotifyGameDeleteMail:
                // Data of another type becomes null here, which OnMailsDeleted handles like a
                // failed reply.
                OnMailsDeleted(type, data as MailResultCmdDeleteMailReceiveData);
                break;
            case CustomEventType.OnNotifyGameMailListBeforeTime:
                ShowResult<ORVKMailListInfo>(type, data);
                break;
            case CustomEventType.OnNotifyGameSendMail:
                ShowResult<ORVKMailSendResult>(type, data);
                break;
            case CustomEventType.OnNotifyGameMailStatisticsMessage:
                ShowResult<ORVKStatisticsMessage>(type, data);
                break;
            case CustomEventType.OnNotifyUnRewardMailCount:
                ShowResult<ORVKMailUnRewardCountResult>(type, data);
                break;
            case CustomEventType.OnNotifyModifyUserdata:
                ShowResult<ORVKModifyUserdataResult>(type, data);
                break;
            case CustomEventType.OnNotifyErrorLog:
                ShowErrorLog(data);
                break;
        }
    }

    protected override void OnCreated()
    {
        // Registered at creation, not at start, so that a reopened screen is counted before the
        // closed one is destroyed. The set then goes from one to two and back to one, and the
        // store stays wanted throughout.
        openScreens.Add(this);
        MailStoreHost.Wanted = true;
    }

    protected override void OnStarted()
    {
        pcUI?.Active = false;
        this.ListenTo(
            CustomEventType.OnNotifyGameMailTypeList, CustomEventType.OnNotifyGameMailListBeforeTime, CustomEventType.OnNotifyGameMailListBeforeTimeMarks,
            CustomEventType.OnNotifyLockedMailList, CustomEventType.OnNotifyMailUpdate, CustomEventType.OnNotifyGameMailDetailInfo,
            CustomEventType.OnNotifyGameSendMail, CustomEventType.OnNotifyGameDeleteMail, CustomEventType.OnNotifyGameMailStatisticsMessage,
            CustomEventType.OnNotifyUnRewardMailCount, CustomEventType.OnNotifyModifyUserdata, CustomEventType.OnNotifyErrorLog,
            CustomEventType.OnNotifyGameResetTimeMarks);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        openScreens.Remove(this);
        // Another screen still needs the store and the debug flag, so only the last one to go
        // resets them.
        if (openScreens.Count > 0)
            return;
        MailStoreHost.Wanted = false;
        MailController.getInstance().IsUIDebuging = false;
    }

    private protected override void OnMailStarted() => MailController.getInstance().IsUIDebuging = true;

    private protected override void PlaceButtons(SceneObject form, UiRectangle buttons)
    {
        // The send form keeps the button position it has in the scene.
        if (form == mSendMailUI)
            return;
        buttons.EdgeMin = new(105, 30);
        // Only the upper edge depends on the form: -680 for the start form, -580 for the others.
        buttons.EdgeMax = new(-105, form == mStartMainUI ? -680 : -580);
    }

    private void Run(EnumFunctionType function)
    {
        // Set before any form opens, because ShowOperatingMailUI reads it at once and
        // StartOperatingMail when the form is submitted.
        mEfEnumFunctionType = function;
        switch (function)
        {
            case EnumFunctionType.EFT_StartMail:
                ShowStartMailUI();
                break;
            case EnumFunctionType.EFT_FinishMail:
                Sdk.destroyMailSDK();
                onFinishMail();
                break;
            case EnumFunctionType.EFT_SendMail or EnumFunctionType.EFT_SendStatisticsMail:
                ShowSendMailUI(function == EnumFunctionType.EFT_SendStatisticsMail, sample: null);
                break;
            case EnumFunctionType.EFT_GetLockedMail:
                Sdk.queryLockedMailList(1000);
                break;
            case EnumFunctionType.EFT_GetMailList:
                OpenForm(mGetMailListUI, StartGetMailList);
                mGetMailListUI.FindInput(ref mMailTypeInput, "mailTypeInfo/mailTypeInput", placeholder: "请输入要查询的整数邮件类型");
                mGetMailListUI.FindInput(ref mMailCountInput, "mailCountInfo/mailCountInput", placeholder: "请输入查取的邮件数量");
                break;
            // Catches the functions that share the operating form. A function with neither a case
            // above nor a tip falls through and does nothing.
            case var _ when operateTips.TryGetValue(function, out string? tip):
                ShowOperatingMailUI(tip);
                break;
        }
    }

    private void ShowOperatingMailUI(string tip)
    {
        OpenForm(mOperatingMailUI, StartOperatingMail);
        mOperatingMailUI.FindInput(ref mMailIdInput, "MailIdInput", placeholder: "请输入要操作的邮件id");
        mOperateTip ??= mOperatingMailUI.Child<Label>("tipText");
        mOperateTip?.Text = tip;
        // Here the input takes mail types instead of ids. This has to follow FindInput, which is
        // given the text for mail ids.
        if (mEfEnumFunctionType == EnumFunctionType.EFT_GetUnRewardMail)
            mMailIdInput.SetPlaceholder("请输入要查询的邮件类型(整数)");
    }

    /// <summary>
    /// Asks for a single type. The fallbacks are type 0 and a count of 10 when the inputs have no
    /// text.
    /// </summary>
    private void StartGetMailList() => Sdk.queryMailListBeforeTimeMarks(
        [Number<int>(mMailTypeInput.TextOr("0"))], Number<int>(mMailCountInput.TextOr("10")), mark: "", bGetTopOrderMail: true);

    private void StartOperatingMail()
    {
        // The pattern needs at least one part; without any, nothing is sent and the form just
        // closes.
        if (mMailIdInput.Parts() is [_, ..] ids)
            Operate(ids);
        mOperatingMailUI.Active = false;
    }

    // Only the count is answered by the local store. The others go to the live client, and the lists follow when the service pushes the change.
    private void Operate(string[] ids)
    {
        switch (mEfEnumFunctionType)
        {
            case EnumFunctionType.EFT_LockMail:
                Sdk.lockMail(ids);
                break;
            case EnumFunctionType.EFT_UnlockMail:
                Sdk.unlockMail(ids);
                break;
            case EnumFunctionType.EFT_markAsRead:
                // Passes scope 2 with explicit ids, where the live screen passes scope 0.
                Sdk.markAsRead(scope: 2, mailTypes: null, ids);
                break;
            case EnumFunctionType.EFT_DeleteMail:
                Sdk.deleteMailIds(ids);
                break;
            case EnumFunctionType.EFT_GetUnRewardMail:
                // The parts are mail types here, not mail ids, so they are converted to numbers
                // first.
                Sdk.queryUnRewardMailCount(Array.ConvertAll(ids, Number<int>), isUnReward: true, mark: "");
                break;
        }
    }

    /// <returns>False when the data is not what the event should carry.</returns>
    private bool PassToList(string type, object? data)
    {
        // Matches the event name and the data together. A known event whose data is null, of
        // another type or without its list ends in the default case, and OnEvent then logs an
        // error instead of a result.
        switch (type, data)
        {
            case (CustomEventType.OnNotifyGameMailTypeList, ORVKMailUnreadInfo):
                ShowList();
                return true;
            case (CustomEventType.OnNotifyGameMailListBeforeTimeMarks, ORVKMailListInfo { mailList: not null } page):
                // A page that names no type is still a valid result: it is logged, but the list is
                // not told, as there is no page to redraw. When several types are named, only the
                // first is used.
                if (page.mailTypes is [var mailType, ..])
                    List.onQueryMailsCallBack(mailType);
                return true;
            case (CustomEventType.OnNotifyLockedMailList, ORVKMailLockList { mailList: not null }):
                List.onQueryLockedMailsCallBack();
                return true;
            case (CustomEventType.OnNotifyMailUpdate, ORVKMailUpdateResult { mailList: { } mails }):
                List.onMailUpdateCallBack([.. mails]);
                return true;
            case (CustomEventType.OnNotifyGameMailDetailInfo, ORVKMailData mail):
                List.OnQueryGameMailDetailInfo(mail);
                return true;
            default:
                return false;
        }
    }

    private void ShowList()
    {
        // The inactive object serves as the mark that no type list has come yet, so no separate
        // flag is needed.
        bool isFirst = !mMailShowUI.Active;
        if (isFirst)
        {
            mMailShowUI.Active = true;
            // Has to come before the call below, which on this first occasion also refreshes the
            // buttons from the cached types. Later type lists skip both this step and the refresh.
            MailDataCache.GetInstance().SetAllMailTypes();
        }

        List.OnNotifyGameMailTypeList(refreshUI: isFirst);
    }

    // The live client's delete result comes under the same name, but leaves the local database as it is.
    private void OnMailsDeleted(string type, MailResultCmdDeleteMailReceiveData? reply)
    {
        string json = reply.ToJson();
        // A null reply has no code and so counts as failed: it is logged as an error, and the
        // cache and the list stay unchanged.
        if (reply?.retCode != MailController.RETURN_CODE_SUCCESS)
        {
            ORVKMailSDKLog.LogError($"{type} result:{json}", showDebug: true, bDot: true);
            return;
        }

        // The cache goes first, because the list's buttons read their mails from it when they are
        // drawn again.
        MailDataCache.GetInstance().onDeleteMailCallBack(reply.data?.delSuccList);
        List.onDeleteMailCallBack(reply.data?.delSuccList);
        ShowLogContent($"{type}:\n{json}");
    }
}
