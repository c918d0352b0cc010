using System.Collections;
using CustomScrollR;
using Engine.Application;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;

namespace Outpost;

/// <summary>The test scene of the older mail API, which the local store serves.</summary>
public sealed class OlderMailPanel : MailPanel
{
    private const int ButtonsPerRow = 4;
    private const float PageWidth = 180, PageHeight = 46;

    private SimpleUIShow screen = null!;
    private mailShowUI mails = null!;
    private ScrollKeeper scroll = null!;
    private Label selfTestCaption = null!;
    private ORVKMailData? shownMail;
    private bool isSelfTestRunning;

    protected override string Help =>
        "Start, confirm the form, then choose a page and click a mail to read it. The mail \"poll\" on page 1 asks a question.";

    protected override bool HasMails => screen.mMailShowUI.Active;

    public override IEnumerator Tour()
    {
        const float offset = 500;
        yield return base.Tour();
        // The live client does the locking, and may finish its start-up after the store.
        yield return Wait.Until(() => MailControllerMini.getInstance().isInited);
        scroll.ScrollDownTo(offset);
        yield return null;
        ORVKMailData mail = ListSide.SceneObject.GetAllBelow<MailInfoBtnShow>().Select(cell => cell.GetMailData()!).First(data => data.contentId != "");
        mails.OnChooseMailBtn(mail);
        yield return Wait.Until(() => mails.mCurShowMail!.content != "");
        mails.mLockMailBtn!.Clicked.Invoke();
        yield return Wait.Until(() => mails.mCurShowMail!.isLock != mail.isLock && mails.mCurShowMail.content != "");
        yield return Wait.EndOfFrame;
        float kept = mails.mMailBtnCellBox.Transform.Rectangle().AnchoredPosition.Y;
        if (Math.Abs(kept - offset) > 1)
            Log.Error($"An update has scrolled the mail list from {offset} to {kept}");
    }

    protected override MailFunctionScreen BuildScene(Stack scene, Stack functions, Stack list)
    {
        screen = scene.SceneObject.Add<SimpleUIShow>();
        AddFunctionButtons(functions.Column(MailParts.Gap));
        MailForms.AddCommon(functions, screen, MailForms.ButtonsBottom);
        // The screen sets the offsets of the buttons from both sides of the form.
        UiRectangle buttons = screen.mBtnGroup.Transform.Rectangle();
        buttons.AnchorMin = Vector2.Zero;
        buttons.AnchorMax = Vector2.One;
        screen.mGetMailListUI = MailForms.Query(functions);
        screen.mOperatingMailUI = MailForms.Operate(functions);
        screen.mCancleBtn.Clicked.Add(screen.onCloseSubUI);
        screen.mShowTextContent = functions.Input("Results and errors", MailParts.TinySize, multiline: true).Growing(minHeight: MailParts.InputHeight);
        screen.mShowTextContent.TextLabel!.Color = Look.QuietText;
        AddList(list.Column().Growing().Column(list.Spacing).Growing().Hidden());
        return screen;
    }

    // An update replaces the open mail with one that lacks the fetched content.
    protected override void OnLateFrame()
    {
        if (shownMail != null && mails.mCurShowMail is { content: null or "" } updated && updated != shownMail)
            ORVKStageMailSDK.Instance.queryMailDetailInfo(updated.mailId, roleId: 0);
        shownMail = mails.mCurShowMail;
    }

    private void AddFunctionButtons(Stack rows)
    {
        screen.mCellBox = rows.SceneObject;
        Stack row = null!;
        foreach ((int index, EnumFunctionType function) in MailFunctions.All.Keys.Index())
        {
            if (index % ButtonsPerRow == 0)
                row = rows.Row(MailParts.Gap);
            Button button = MailFunctions.AddButton(row, function);
            // Added first: once the SDK is finished, the self-test can no longer be stopped.
            if (function == EnumFunctionType.EFT_FinishMail)
                button.Clicked.Add(() => RunSelfTest(run: false));
            var view = button.SceneObject.Add<FunctionBtnShow>();
            view.mFuncBtn = button;
            view.mBtnText = button.Caption();
            view.SetEFType(function, screen);
        }

        Button selfTest = row.SmallButton("Start self-test", Look.Violet);
        selfTest.Clicked.Add(() => RunSelfTest(!isSelfTestRunning));
        selfTestCaption = selfTest.Caption();
    }

    private void AddList(Stack list)
    {
        screen.mMailShowUI = list.SceneObject;
        mails = list.SceneObject.Add<mailShowUI>();
        Stack head = list.Row(MailParts.Gap).Sized(0, MailParts.ButtonHeight), counts = head.Column(spacing: 0).Sized(PageWidth, 0);
        mails.mAllcountText = counts.Text("", Look.SmallSize);
        mails.mUnreadCountText = counts.Text("", Look.SmallSize, Look.Gold);
        mails.mSelectAllBtn = head.SmallButton("Select all", Look.Blue);
        mails.mReadBtn = head.SmallButton("Mark read", Look.Green);
        mails.mDeleteBtn = head.SmallButton("Delete", Look.Red);

        Stack lists = list.Row(MailParts.Gap).Growing();
        var pages = lists.Fill<RecyclingList>("Pages").Sized(PageWidth, 0).Build<MailTypeBtnGridLayout>(MailViews.PageButton(ListSide), PageHeight);
        pages.inititemCall.Add(pages.InitItem);
        mails.mMailTypeCellBox = pages.SceneObject;
        var cells = lists.Fill<RecyclingList>("Mails").Growing().Build<MailInfoBtnGridLayout>(MailViews.Cell<MailInfoBtnShow>(ListSide), MailViews.CellHeight);
        cells.inititemCall.Add(cells.InitItem);
        mails.mMailBtnCellBox = cells.SceneObject;
        scroll = list.SceneObject.Add<ScrollKeeper>();
        scroll.Watch(cells);
        MailViews.AddDetail(ListSide, mails);
        mails.mCheckTJBtn!.Clicked.Add(AskForPollResults);
    }

    // The list screen only opens the reply form, so the button would do nothing once the poll is answered or over.
    private void AskForPollResults()
    {
        if (mails.mCurShowMail is { statisticData: { } poll } mail && !MailDataCache.GetInstance().bNeedReplyStatistic(mail))
            ORVKStageMailSDK.Instance.GetMailStatisticInfo(poll.statisticId);
    }

    private void RunSelfTest(bool run)
    {
        ORVKStageMailSDK sdk = ORVKStageMailSDK.Instance;
        isSelfTestRunning = run && sdk.IsInited();
        selfTestCaption.Text = isSelfTestRunning ? "Stop self-test" : "Start self-test";
        if (isSelfTestRunning)
            sdk.HandleAutoTest();
        else if (run)
            screen.ShowLogContent("Press Start first.");
        else
            sdk.HandleStopAutoTest();
    }
}
