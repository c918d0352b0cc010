using Engine.Scene;
using Engine.Ui;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;
using Services.Mail;
using static EnumFunctionType;

namespace ClientKit.Tests.MailScenes;

public sealed class LiveSceneTests : SceneFixture
{
    private MiniGameUI screen;
    private MailListMini list;

    public LiveSceneTests()
    {
        (screen, list) = TestScenes.Live();
        Host.Step();
        Mailbox.Clear();
    }

    protected override MailFunctionScreen Screen => screen;

    private MailInfoBtnShowMini[] Cells => list.mMailBtnCellBox.GetAllBelow<MailInfoBtnShowMini>();

    private string Shown => string.Join(' ', Cells.Select(cell => cell.mMailIdText.Text));

    [Fact]
    public void A_mail_with_an_impossible_time_does_not_hide_the_others()
    {
        Mailbox.Fill(3, (mail, i) => i == 2 ? mail with { CreateTime = mail.CreateTime * 1000 } : mail);
        StartAndList();
        Assert.Equal("m2 m1 m0", Shown);
        AssertNoException();
    }

    [Fact]
    public void Pages_down_and_up_from_the_first_page()
    {
        Mailbox.Fill(5);
        screen.getMailNumInput.EditingEnded.Invoke("2");
        StartAndList();
        Assert.Equal("m4 m3", Shown);
        WaitUntil(() => list.mUnreadCountText.Text == "未读:5");

        screen.getMailDown.Click();
        WaitUntil(() => Shown == "m4 m3 m2 m1");

        Mailbox.Add(new() { MailId = "a" });
        Mailbox.Add(new() { MailId = "b" });
        screen.getMailUp.Click();
        WaitUntil(() => Shown == "b a m4 m3 m2 m1");
        Assert.Equal(["b", "a", "m4", "m3", "m2", "m1"], screen._orderedKeys);
    }

    [Fact]
    public void The_function_buttons_are_guarded()
    {
        Button[] buttons = screen.funcionBtnBox.GetAllBelow<Button>();
        Assert.Equal(["初始化邮件", "结束邮件", "发送邮件", "发送统计邮件"], buttons.Select(button => button.SceneObject.Get<Label>()!.Text));

        Link.AnswersInit = false;
        Submit(EFT_StartMail);
        buttons[2].Click();
        Assert.Equal(NotStarted, LogText);

        buttons[0].Click();
        Assert.Equal("已经执行过(初始化邮件)操作", LogText);
        Assert.False(screen.mStartMainUI.Active || screen.mSendMailUI.Active);
    }

    [Theory]
    [InlineData("x", "1", "1")]
    [InlineData("1", "99999999999999999999", "1")]
    [InlineData("1", "1", "1.5")]
    public void A_bad_number_keeps_the_start_form_open_and_the_next_confirm_waits_a_second(string serverId, string userId, string serverType)
    {
        Submit(EFT_StartMail, "app", serverId, userId, serverType);
        Assert.StartsWith("Error parsing input: ", LogText);

        Submit(EFT_StartMail, "app", "2", "42", "0");
        Assert.True(screen.mStartMainUI.Active);
        Assert.Empty(Link.Inits);

        Host.Step(seconds: 1);
        screen.mConfirmBtn.Click();
        Assert.Contains("\"appId\":\"app\",\"serverId\":2,\"userId\":\"42\"", Assert.Single(Link.Inits));
        AssertNoException();
    }

    [Fact]
    public void Empty_inputs_send_the_defaults_and_a_bad_number_sends_nothing()
    {
        Mailbox.Fill(1);
        StartAndList();

        Submit(EFT_SendMail, "1", "5,,6");
        Assert.True(screen.mSendMailUI.Active);
        Submit(EFT_SendMail, "", "", "", "", "", "", "");
        Assert.Equal(
            """{"fromRoleId":604,"toRoleIds":[],"flags":["mail flag"],"title":"sendMail title","content":"sendMail content","mailType":3000,"userdata":"""
            + """ "test data","lifetime":0,"version":"","subTitle":"sendMail sub title"}""".TrimStart(), ParamOf("send-user-mail"));

        Submit(EFT_SendStatisticsMail, "1", "5,6", "", "", "", "", "600");
        Assert.StartsWith(
            """{"timeoutDur":600,"sendMailData":{"fromRoleId":1,"toRoleIds":[5,6],"flags":["Statistics flag"]""", ParamOf("send-statistic-mail"));
        Assert.Equal("统计时间", screen.mCountLabel!.Text);
    }

    [Theory]
    [InlineData(" 3 , 4,1000", "Parsed numbers: 3, 4, 1000", 3)]
    [InlineData("3,x", "Invalid input format. Please enter numbers separated by commas.", 11)]
    [InlineData("", "Invalid input format. Please enter numbers separated by commas.", 11)]
    [InlineData("3,99999999999", "Error parsing input: ", 11)]
    public void The_type_input_keeps_the_old_types_unless_all_parts_parse(string text, string log, int types)
    {
        screen.getMailTypeListInput.EditingEnded.Invoke(text);

        Assert.StartsWith(log, LogText);
        Assert.Equal(types, screen._typeList.Length);
    }

    [Fact]
    public void The_log_limit_applies_to_the_old_text_only()
    {
        screen.ShowLogContent(new string('a', 40960));
        screen.ShowLogContent("b");
        Assert.Equal(40962, LogText.Length);

        screen.ShowLogContent("c");
        Assert.Equal("c", LogText);
    }

    [Fact]
    public void A_mail_to_the_own_id_appears_on_top_and_can_be_locked_and_deleted()
    {
        Mailbox.Fill(1);
        StartAndList();

        Submit(EFT_SendMail, "7", screen.userId);
        WaitUntil(() => Cells.Length == 2);
        MailInfoBtnShowMini cell = Cells[0];
        Assert.Equal(("1000", "未锁"), (cell.mTypeText.Text, cell.mLockLabel.Text));

        cell.mSelectState.IsOn = true;
        list.lockMail.Click();
        WaitUntil(() => list.mShowMailDetailUI.Active);
        Assert.Contains("正文=小游戏邮件正文333", list.DetailRows());
        Assert.Equal(("已锁", "解锁"), (cell.mLockLabel.Text, list.mLockMailBtnText!.Text));

        list.mDeleteBtn.Click();
        WaitUntil(() => Shown == "m0");
        Assert.Empty(list.mSelectMailIds!);
    }

    [Fact]
    public void A_mail_without_content_opens_at_the_second_click_and_each_click_is_handled_once()
    {
        Mailbox.Fill(1, (mail, _) => mail with { ContentId = "c", ReadStatus = true });
        StartAndList();
        Fire(CustomEventType.OnNotifyMailUpdate, new ORVKMailUpdateResult { mailList = [list._cellInfo["m0"]] });

        Cells[0].mFuncBtn.Click();
        WaitUntil(() => Logged("获取邮件正文回调!"));
        Assert.False(list.mShowMailDetailUI.Active);

        Cells[0].mFuncBtn.Click();
        Assert.Contains("正文=Content 0", list.DetailRows());
        Assert.Single(Host.Entries, entry => entry.Text == "正文= Content 0");
    }

    [Fact]
    public void The_detail_of_a_plain_mail_has_no_row_left_from_a_poll()
    {
        list.OnChooseMailBtn(new() { reward = "gold", statisticData = new() { statisticId = "s", timeout = 1000 } });
        Assert.Equal(["统计结束时间=UTC 1970-01-01 00:00:01", "奖励信息=gold"], list.DetailRows()[10..]);

        list.OnChooseMailBtn(new() { reward = null!, mailType = 4, sf = 2 });
        Assert.Equal(["奖励信息="], list.DetailRows()[10..]);
        Assert.Contains("类型=4(发件箱邮件)", list.DetailRows());
    }

    [Fact]
    public void Delete_all_read_removes_only_read_unlocked_rewarded_mails()
    {
        Mailbox.Fill(4, (mail, i) => mail with { ReadStatus = i != 0, IsLock = i == 1, RewardTaken = i != 2 });
        StartAndList();

        list.mSelectAllBtn.Click();

        WaitUntil(() => Shown == "m2 m1 m0");
    }

    [Theory]
    [InlineData(MailService.Refusal)]
    [InlineData("{}")]
    [InlineData("""{"retCode":"refused","data":{}}""")]
    public void Refused_commands_change_nothing(string answer)
    {
        Mailbox.Fill(2, (mail, i) => mail with { ReadStatus = true, RewardTaken = true, ContentId = i == 0 ? "c" : "" });
        StartAndList();
        foreach (Services.Traffic traffic in Service.Traffic.Values)
            traffic.Answer = answer;

        Cells[0].mSelectState.IsOn = true;
        Button[] buttons = [list.lockMail, list.mDeleteBtn, list.mReadBtn, list.mSelectAllBtn, list.updateLockMailList, screen.getMailDown];
        foreach (Button button in buttons.Concat(Cells.Select(cell => cell.mFuncBtn)))
            button.Click();
        Submit(EFT_SendMail);
        Submit(EFT_SendStatisticsMail);
        ParamOf("send-statistic-mail");
        Host.Step(frames: 5);

        Assert.Equal("m1 m0", Shown);
        AssertNoException();
    }

    [Fact]
    public void Cells_keep_their_order_when_mails_are_deleted_and_added_in_one_frame()
    {
        list._setMailList([new() { mailId = "a" }, new() { mailId = "b" }, new() { mailId = "c" }], order: 0);

        Fire(CustomEventType.OnNotifyGameDeleteIdsMail, new SerializableConfig.DeleteMailIdsResponse { data = new() { delSuccList = ["a"] } });
        list._setMailList([new() { mailId = "x" }, new() { mailId = "c" }, new() { mailId = "y" }], order: 1);
        list._setMailList([new() { mailId = "z" }], order: 0);
        Host.Step();

        Assert.Equal("y x b c z", Shown);
    }

    [Fact]
    public void The_upload_test_logs_its_result()
    {
        Mailbox.Fill(1);
        StartAndList();

        list.uploadTest.Click();

        WaitUntil(() => Logged("UploadTest : {\"code\":1,"));
        Assert.Equal("Hello, this is a test file from Stage!"u8.ToArray(), Assert.Single(Kit.Services.Assets.Uploads).Bytes);
    }

    [Fact]
    public void A_closed_scene_no_longer_listens()
    {
        MiniGameUI closed = screen;
        EngineObject.DestroyNow(screen.SceneObject);
        Assert.Null(MailListMini.mMailListMiniUI);
        (screen, list) = TestScenes.Live();
        Host.Step();
        Mailbox.Fill(1);

        StartAndList();

        Assert.Empty(closed._orderedKeys);
        AssertNoException();
    }

    [Fact]
    public void An_idle_scene_allocates_nothing()
    {
        Mailbox.Fill(3);
        StartAndList();

        // Frames without game time, so that the SDK's own 50 ms timer stays out of the count.
        Assert.Equal(0, Allocations.Of(() => Host.Step(seconds: 0), times: 100));
    }

    private void StartAndList()
    {
        Submit(EFT_StartMail);
        WaitUntil(() => Cells.Length > 0);
    }
}
