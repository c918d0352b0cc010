/*
 * Runs the older mail scene without a display against the local mail service. A test usually fills
 * the mailbox, calls StartAndList, then clicks buttons or submits forms, and waits until the
 * texts, the log or the recorded requests show the result. A few tests skip the service and raise
 * events or call the SDK's observer directly. Waiting matters because answers arrive over later
 * frames, so a check made too early would see the old state.
 */
using System.Runtime.CompilerServices;
using Engine.Application;
using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Services.Mail;
using static EnumFunctionType;

namespace ClientKit.Tests.MailScenes;

public sealed class OlderSceneTests : SceneFixture
{
    /// <summary>
    /// The forms that the refusal and oversized input tests run through. A form missing from this
    /// list is not covered by them.
    /// </summary>
    private static readonly EnumFunctionType[] formFunctions =
        [EFT_SendMail, EFT_SendStatisticsMail, EFT_GetMailList, EFT_GetUnRewardMail, EFT_LockMail, EFT_UnlockMail, EFT_markAsRead, EFT_DeleteMail];

    private readonly SimpleUIShow screen;
    private readonly mailShowUI list;

    public OlderSceneTests()
    {
        (screen, list) = TestScenes.Older();
        Host.Step();
        // Expected ids and totals then count only what the test itself adds.
        Mailbox.Clear();
    }

    protected override MailFunctionScreen Screen => screen;

    /// <summary>
    /// Read anew on each use, so after scrolling or an update the same index can stand for another
    /// mail. Inactive cells are skipped, and a missing layout gives an empty array.
    /// </summary>
    private MailInfoBtnShow[] Cells =>
        [.. list.mMailBtnCellBoxLayout?.items.Where(item => item.IsActive).Select(item => item.SceneObject.Get<MailInfoBtnShow>()!) ?? []];

    private MailTypeBtnShow[] Pages => list.mMailTypeCellBox.GetAllBelow<MailTypeBtnShow>();

    private string Shown => string.Join(' ', Cells.Select(cell => cell.mMailIdText.Text));

    [Fact]
    public void The_first_page_is_chosen_and_lists_top_ordered_mails_first()
    {
        // All mails have type 7, so that page comes first. m1 has top order 2 and m3 is already
        // read, which leaves three unread.
        Mailbox.Fill(4, (mail, i) => mail with { MailType = 7, Order = (byte)(i == 1 ? 2 : 0), ReadStatus = i == 3 });

        StartAndList();

        Assert.Equal("m1 m3 m2 m0", Shown);
        Assert.Equal(("顶2", "", "7--3"), (Cells[0].mTopOrderLabel.Text, Cells[3].mTopOrderLabel.Text, Cells[3].mTypeText.Text));
        Assert.Equal(("总数:4", "未读:3"), (list.mAllcountText.Text, list.mUnreadCountText.Text));
        Assert.Equal(["7", "lockPage", "sendboxPage"], Pages.Select(page => page.mBtnText!.Text));
        // The chosen page shows its panel and has its button disabled, so it cannot be chosen
        // again.
        Assert.Equal([true, false, false], Pages.Select(page => page.mSelectPanel.Active && !page.mFuncBtn.Interactable));
        // The two special pages appear in the logged type list under the extreme int keys, with a
        // count of 0.
        Assert.Contains("\"2147483647\":0,\"-2147483648\":0", LogText);
    }

    [Fact]
    public void The_special_pages_hide_the_buttons_that_do_not_apply()
    {
        Mailbox.Fill(2, (mail, i) => mail with { IsLock = i == 0 });
        Mailbox.Add(new() { MailId = "sent", FromRoleId = Mailbox.RoleId, ReadStatus = true, Sf = MailRecord.SendBoxFlag });
        StartAndList();

        Pages[1].mFuncBtn.Click();
        WaitUntil(() => Shown == "m0");
        // The locked page hides all three buttons, while the send box hides only the one for
        // marking as read.
        Assert.Equal((false, false, false), (list.mSelectAllBtn.IsActive, list.mReadBtn.IsActive, list.mDeleteBtn.IsActive));

        Pages[2].mFuncBtn.Click();
        WaitUntil(() => Shown == "sent");
        Assert.Equal((true, false, true), (list.mSelectAllBtn.IsActive, list.mReadBtn.IsActive, list.mDeleteBtn.IsActive));
    }

    [Fact]
    public void Select_all_marks_the_whole_page_read_but_not_a_mail_unticked_after_scrolling()
    {
        Mailbox.Fill(20);
        StartAndList();
        Cells[0].mSelectState.IsOn = true;
        // Scrolls to the oldest mail and back, so the ticked m19 leaves the view and returns. The
        // selection must survive that, as it is kept by mail id.
        ScrollUntil(step: 40, () => Shown.EndsWith(" m0"));
        ScrollUntil(step: -40, () => Shown.StartsWith("m19"));
        Assert.Equal(["m19"], list.mSelectMailIds);

        // Select all must also reach mails without a visible cell: of 20 mails, 19 become read and
        // only m19, unticked afterwards, stays unread.
        list.mSelectAllBtn.Click();
        Cells[0].mSelectState.IsOn = false;
        list.mReadBtn.Click();

        WaitUntil(() => list.mUnreadCountText.Text == "未读:1" && Cells[1].mReadLabel.Text == "已读");
        Assert.Equal("m19", Assert.Single(Mailbox.Mails, mail => !mail.ReadStatus).MailId);
    }

    [Fact]
    public void Opening_an_unread_mail_marks_it_read_without_mail_types()
    {
        Mailbox.Fill(1);
        StartAndList();

        Cells[0].mFuncBtn.Click();

        // Looks for an opening bracket, so a null type list passes and only a real list fails.
        Assert.DoesNotContain("\"mailTypeList\":[", ParamOf("update-read-status"));
        WaitUntil(() => Cells[0].mReadLabel.Text == "已读");
    }

    [Fact]
    public void Deleting_a_selection_spares_locked_mails_and_closes_the_deleted_detail()
    {
        // The newest mail, m2, is opened below. Deleting then removes m2 and m0, closes the detail
        // of m2 and leaves the locked m1 selected.
        Mailbox.Fill(3, (mail, i) => mail with { IsLock = i == 1, ReadStatus = true });
        StartAndList();
        Cells[0].mFuncBtn.Click();

        list.mSelectAllBtn.Click();
        list.mDeleteBtn.Click();

        WaitUntil(() => Shown == "m1");
        Assert.False(list.mShowMailDetailUI.Active);
        Assert.Equal(["m1"], list.mSelectMailIds);
    }

    [Theory]
    [InlineData(MailService.Refusal)]
    [InlineData("{}")]
    public void A_refused_delete_removes_nothing(string answer)
    {
        Mailbox.Fill(2);
        StartAndList();
        // Set only after the list has loaded, and only for the delete command. The "{}" case
        // covers an answer without any return code.
        Service.Traffic["update-del-status"].Answer = answer;

        list.mSelectAllBtn.Click();
        list.mDeleteBtn.Click();

        // The list is meant to stay the same, so only the logged result can show that the answer
        // has arrived.
        WaitUntil(() => LogText.Contains("OnNotifyGameDeleteMail result:"));
        Assert.Equal("m1 m0", Shown);
        AssertNoException();
    }

    [Theory]
    [InlineData(MailService.Refusal)]
    [InlineData("{}")]
    public void A_service_that_refuses_everything_leaves_an_empty_list(string answer)
    {
        Mailbox.Fill(2);
        foreach (Services.Traffic traffic in Service.Traffic.Values)
            traffic.Answer = answer;

        Submit(EFT_StartMail);
        // No mail will appear here, so the wait is for the locked list's log entry and for the
        // live client to be ready.
        WaitUntil(() => LogText.Contains("OnNotifyLockedMailList:") && MailControllerMini.getInstance().isInited);
        foreach (EnumFunctionType function in formFunctions)
            Submit(function, "1");
        // Without this, an exception caused by a late answer could come after the final check.
        WaitForQueuedCommands();

        Assert.Equal("", Shown);
        AssertNoException();
    }

    /// <summary>
    /// The letters aim at different steps: "x" is no number, a long row of "9" is beyond any
    /// integer type, and "," is the separator that the id inputs are split at.
    /// </summary>
    [Theory]
    [InlineData('x')]
    [InlineData('9')]
    [InlineData(',')]
    public void Oversized_text_in_any_input_throws_nothing(char letter)
    {
        string oversized = new(letter, 100_000);
        Mailbox.Fill(1);
        StartAndList();

        foreach (EnumFunctionType function in formFunctions)
        {
            // One input at a time gets the oversized text while the others hold "1". The two send
            // forms have seven inputs and the other six forms two, which makes 26 submits per
            // letter.
            for (int input = 0; input < (function is EFT_SendMail or EFT_SendStatisticsMail ? 7 : 2); input++)
                Submit(function, [.. Enumerable.Range(0, 7).Select(i => i == input ? oversized : "1")]);
        }

        WaitForQueuedCommands();
        // The start form takes text as well, so the running session is finished first and started
        // again with the oversized input.
        screen.OnHandleFunction(EFT_FinishMail);
        Submit(EFT_StartMail, oversized);
        WaitUntil(() => list.IsActive);

        AssertNoException();
    }

    [Fact]
    public void The_detail_opens_at_once_and_gets_its_content_later()
    {
        // With a content id the list brings no text, so the detail first shows an empty content
        // row and fills it when the content arrives.
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "c", ReadStatus = true });
        StartAndList();

        Cells[0].mFuncBtn.Click();
        Assert.Contains("正文=", list.DetailRows());
        WaitUntil(() => list.DetailRows().Contains("正文=Content 0"));

        list.mLockMailBtn!.Click();
        WaitUntil(() => list.DetailRows().Contains("锁定状态=已锁定"));
    }

    [Fact]
    public void A_poll_is_answered_through_the_drop_down_and_its_results_are_listed()
    {
        // The deadline lies well ahead of the current time, as a poll that has run out no longer
        // asks for a reply.
        Mailbox.Fill(1, (mail, _) => mail with { ReadStatus = true, StatisticData = new("s", 1, TimeHelper.ClientNow() + 3_600_000) });
        StartAndList();
        StatisticsShowUI view = list.mStatisticsShow;

        Cells[0].mFuncBtn.Click();
        list.mCheckTJBtn!.Click();
        Host.Step(frames: 2);
        Assert.Equal((true, "你打疫苗了吗"), (view.IsActive, view.mTitleText.Text));
        // Index 1 is the second choice, whose text must come back as the mail's reply.
        view.mChooseDropdown.Index = 1;
        view.mFuncBtn.Click();
        WaitUntil(() => list.mCurShowMail!.statisticData!.reply == "不想打");

        // The same view now shows results instead of the question, with a new title and one line
        // per answer: one vote gives "不想打:1".
        Sdk.GetMailStatisticInfo("s");
        WaitUntil(() => view.IsActive);
        TextField line = Assert.Single(view.SceneObject.GetAllBelow<TextField>());
        Assert.Equal(("打过疫苗的信息", "不想打:1"), (view.mTitleText.Text, line.Text));

        view.mFuncBtn.Click();
        // The result line must not outlive the screen, even though its view was closed before.
        EngineObject.DestroyNow(screen.SceneObject);
        Assert.False(EngineObject.IsAlive(line));
    }

    /// <summary>
    /// Splitting "a, b" at the comma keeps the space in " b", and the lock status is sent as text,
    /// not as a boolean.
    /// </summary>
    [Theory]
    [InlineData(EFT_LockMail, "update-lock-status", """{"mailIdList":["a"," b"],"status":"true"}""")]
    [InlineData(EFT_UnlockMail, "update-lock-status", """{"mailIdList":["a"," b"],"status":"false"}""")]
    [InlineData(EFT_markAsRead, "update-read-status", """{"mailIdList":["a"," b"],"mailTypeList":null}""")]
    [InlineData(EFT_DeleteMail, "update-del-status", """{"mailIdList":["a"," b"],"mailTypeList":null}""")]
    public void The_operate_form_sends_the_ids_untrimmed_and_nothing_for_an_empty_input(EnumFunctionType function, string command, string param)
    {
        Mailbox.Fill(1);
        StartAndList();

        // An empty input still closes the form but must send no request.
        Submit(function, "");
        Assert.False(screen.mOperatingMailUI.Active);
        Submit(function, "a, b");

        Assert.Equal(param, ParamOf(command));
    }

    [Fact]
    public void The_query_forms_write_their_results_into_the_log()
    {
        // m0 has no reward, so the count for three mails is 2.
        Mailbox.Fill(3, (mail, i) => mail with { Reward = i > 0 ? "gold" : "" });
        StartAndList();

        // "x" is not a number, so the form stays open for another try.
        Submit(EFT_GetUnRewardMail, "1,x");
        Assert.True(screen.mOperatingMailUI.Active);
        Submit(EFT_GetUnRewardMail, "1,2");
        WaitUntil(() => LogText.Contains("OnNotifyUnRewardMailCount:\n{\"count\":2,\"mailTypes\":[1,2]"));

        // Submitted without texts, this form asks for type 0 with an empty mark, and it stays open
        // afterwards.
        Submit(EFT_GetMailList);
        WaitUntil(() => LogText.Contains("OnNotifyGameMailListBeforeTimeMarks:\n{\"mark\":\"\",\"mailTypes\":[0]"));
        Assert.True(screen.mGetMailListUI.Active);
    }

    [Fact]
    public void Finish_empties_the_screen_and_a_second_start_shows_the_same_mailbox()
    {
        Mailbox.Fill(2);
        StartAndList();

        screen.OnHandleFunction(EFT_FinishMail);
        Assert.False(list.SceneObject.Active);
        screen.OnHandleFunction(EFT_GetLockedMail);
        // The whole log is compared, so finishing must have emptied it before the refused command
        // wrote its line.
        Assert.Equal(NotStarted, LogText);

        StartAndList();
        Assert.Equal("m1 m0", Shown);
        AssertNoException();
    }

    [Theory]
    [InlineData("OnNotifyGameMailTypeList", "OnNotifyGameMailTypeList data is NULL", "")]
    [InlineData("OnNotifyMailUpdate", "OnNotifyMailUpdate data is NULL", "")]
    [InlineData("OnNotifyGameDeleteMail", "OnNotifyGameDeleteMail result:null", "")]
    [InlineData("OnNotifyGameSendMail", "OnNotifyGameSendMail data is NULL", "OnNotifyGameSendMail:\nnull")]
    public void Data_of_another_kind_is_reported_as_an_error(string name, string error, string log)
    {
        // The same object is sent under names whose handlers expect another type. All four must
        // report an error, and only the send mail handler also writes to the visible log.
        Fire(name, new SerializableConfig.DeleteMailResponse { retCode = "succ" });

        Assert.Contains(Host.Entries, entry => entry.Kind == LogKind.Error && entry.Text.EndsWith(error));
        Assert.Equal(log, LogText);
    }

    [Fact]
    public void A_closed_scene_leaves_no_listener_and_no_request_for_the_store()
    {
        Mailbox.Fill(1);
        StartAndList();

        EngineObject.DestroyNow(screen.SceneObject);
        Host.Step();
        // The log is taken after the scene is gone, so whatever it gains from here on would come
        // from a listener left behind.
        string log = LogText;
        Fire(CustomEventType.OnNotifyErrorLog, "late");
        Fire(CustomEventType.RefreshMailDetaiUI, new ORVKMailData());

        Assert.Equal(log, LogText);
        Assert.Null(list.mCurShowMail);
        // The static reference has to be cleared too, or it would keep pointing to a destroyed
        // list.
        Assert.Null(mailShowUI.mGlobalMailShowUI);
        Assert.False(MailStoreHost.Wanted);
    }

    [Fact]
    public void A_page_result_without_types_is_only_logged()
    {
        // With no type in the result there is no page to refresh, so the handler must not reach
        // for the first one.
        Fire(CustomEventType.OnNotifyGameMailListBeforeTimeMarks, new ORVKMailListInfo { mailTypes = [], mailList = [] });

        Assert.StartsWith("OnNotifyGameMailListBeforeTimeMarks:\n{", LogText);
    }

    [Fact]
    public void The_locked_page_lists_top_ordered_mails_that_arrive_last()
    {
        Mailbox.Fill(1);
        StartAndList();
        // The locked page has to be on display first, as the notices below are expected to change
        // the shown list at once.
        list.OnChooseMailType(ORVKStageMailSDK.mLockedMailType, whenInit: false);
        var observer = new ORVKMailNotificationObserverClass();
        var top = new ORVKMailData { mailId = "top", isLock = true, order = 1 };
        observer.notifyLockedMailList(new() { mailList = [new() { mailId = "locked", isLock = true }] });
        // The top-ordered mail arrives after "locked" but must be listed before it.
        observer.notifyGameTopOrderMailListMarks(new() { mailList = new() { [ORVKStageMailSDK.mLockedMailType] = [top] } });
        Assert.Equal("top locked", Shown);

        // An update can also delete: isDel takes the mail off the page.
        observer.notifyMailUpdate(new() { mailList = [new() { mailId = "top", isDel = true }] });
        Assert.Equal("locked", Shown);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Of_two_screens_the_one_that_stays_keeps_its_mail_store(bool closesNewer)
    {
        SimpleUIShow other = TestScenes.Older().Screen;
        // Closes either the newer or the older screen, since the store must stay wanted until the
        // last one is gone, whichever goes first. The step afterwards lets the destroy take
        // effect.
        EngineObject.Destroy((closesNewer ? other : screen).SceneObject);
        Host.Step();
        Assert.True(MailStoreHost.Wanted);

        EngineObject.Destroy((closesNewer ? screen : other).SceneObject);
        Host.Step();
        Assert.False(MailStoreHost.Wanted);
    }

    [Fact]
    public void The_self_test_runs_ten_minutes_from_an_empty_mailbox_and_sends_nothing_after_its_stop()
    {
        Submit(EFT_StartMail);
        Sdk.HandleAutoTest();
        // The second call must not start another self-test beside the first.
        Sdk.HandleAutoTest();
        Assert.Single(SceneObject.FindAll<AutoTest>());
        WaitUntil(() => list.IsActive);

        float end = Time.Now + 600;
        // Each check moves the scene on by one second, so the 600 seconds of scene time take about
        // 600 checks and fit into the shorter timeout. The run must also have sent a mail and
        // marked it read.
        Host.WaitUntil(timeoutSeconds: 120, condition: () =>
        {
            Host.Step(seconds: 1);
            return Time.Now > end && Mailbox.Mails.Any(mail => mail is { Title: "sendMail title", ReadStatus: true });
        });
        Assert.InRange(Mailbox.Mails[0].Content.Length, 8500, 10_000);

        Sdk.HandleStopAutoTest();
        // Lets commands queued before the stop go out first, so that they are part of the count
        // taken next.
        WaitForQueuedCommands();
        int sent = Requests("send-user-mail").Count;
        Host.Step(seconds: 1, frames: 20);
        WaitForQueuedCommands();
        Assert.Equal(sent, Requests("send-user-mail").Count);
        Assert.Empty(SceneObject.FindAll<AutoTest>());
        AssertNoException();
    }

    /// <summary>
    /// Starts the mail client and returns once the first page result is logged and the live client
    /// is ready. Mails that should be in the first list must be in the mailbox before this call.
    /// </summary>
    private void StartAndList()
    {
        Submit(EFT_StartMail);
        WaitUntil(() => LogText.Contains("OnNotifyGameMailListBeforeTimeMarks:"));
        // The list comes from the store, but some commands go through the live client.
        WaitUntil(() => MailControllerMini.getInstance().isInited);
        Host.Step();
    }

    // The live client sends its commands one by one, and the self-test never uses this one.
    private void WaitForQueuedCommands()
    {
        // Uses a harmless query as a marker. With 3 such requests before, it waits for the fifth:
        // as commands go out one by one, the second marker can only be sent once the first, and
        // all that was queued before it, is done.
        int before = Requests("get-statistic-info").Count;
        WaitUntil(() =>
        {
            Sdk.GetMailStatisticInfo("marker");
            return Requests("get-statistic-info").Count > before + 1;
        });
    }

    /// <summary>
    /// Moves the list by step before each check; a positive step leads towards the older mails. The
    /// caller's condition is captured as text and handed on, since WaitUntil would otherwise see
    /// only the lambda written here.
    /// </summary>
    private void ScrollUntil(float step, Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string text = "") => WaitUntil(
        () =>
        {
            list.mMailBtnCellBox.Get<UiRectangle>()!.AnchoredPosition += new System.Numerics.Vector2(0, step);
            return condition();
        },
        text);
}
