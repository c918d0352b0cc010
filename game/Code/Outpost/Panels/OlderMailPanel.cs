/*
 * Builds the test scene of a mail SDK around one SimpleUIShow and keeps it in step with the SDK's
 * answers. BuildScene creates that screen first, because the helpers for the buttons and the list
 * store their controls in it, and the other methods rely on the fields set there. Clicks go to the
 * screen or to the SDK, and OnLateFrame compares the open mail with that of the frame before to
 * see what has changed. Tour opens and locks a mail and checks that the list keeps its scroll
 * position.
 */
using System.Collections;
using CustomScrollR;
using Engine.Application;
using Package.Runtime.DebugDemo;
using Plugins.ORVKStageMailSDK;

namespace Outpost;

/// <summary>The test scene of the older mail API, which the local store serves.</summary>
public sealed class OlderMailPanel : MailPanel
{
    private const int ButtonsPerRow = 4;
    private const float PageWidth = 190, PageHeight = 46;

    private SimpleUIShow screen = null!;
    private mailShowUI mails = null!;
    private ScrollKeeper scroll = null!;
    private Label selfTestCaption = null!;
    private ORVKMailData? shownMail;
    private bool isSelfTestRunning;

    protected override string Help =>
        "Choose a page and click a mail to read it. The mail \"poll\" on page 1 asks a question.";

    // The store accepts queries only after the sync that follows a login.
    protected override string NoMailsText => "Logging in…\nThe mails stored on this device are shown\nonly after a login at the mail service.";

    protected override bool IsReady => HasMails;

    /// <summary>
    /// AddList builds the list hidden, so this and IsReady stay false until the list is activated.
    /// </summary>
    protected override bool HasMails => screen.mMailShowUI.Active;

    public override IEnumerator Tour()
    {
        const float offset = 500;
        yield return base.Tour();
        scroll.ScrollDownTo(offset);
        yield return null;
        // Only a mail with a contentId has content to fetch, and the next wait depends on that
        // content.
        ORVKMailData mail = ListSide.SceneObject.GetAllBelow<MailInfoBtnShow>().Select(cell => cell.GetMailData()!).First(data => data.contentId != "");
        mails.OnChooseMailBtn(mail);
        yield return Wait.Until(() => mails.mCurShowMail!.content != "");
        mails.mLockMailBtn!.Clicked.Invoke();
        // An update puts another object into mCurShowMail, so the variable mail still has the lock
        // state from before the click and the two can be compared.
        yield return Wait.Until(() => mails.mCurShowMail!.isLock != mail.isLock && mails.mCurShowMail.content != "");
        yield return Wait.EndOfFrame;
        float kept = mails.mMailBtnCellBox.Transform.Rectangle().AnchoredPosition.Y;
        // One unit of tolerance: a position of 500.6 passes, while 498 or a jump back to 0 is
        // logged.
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
        // With anchors at 0 and 1 the rectangle stretches with its parent, and its offsets count
        // from the parent's edges. With both anchors at one point they would fix its size instead.
        buttons.AnchorMin = Vector2.Zero;
        buttons.AnchorMax = Vector2.One;
        screen.mGetMailListUI = MailForms.Query(functions);
        screen.mOperatingMailUI = MailForms.Operate(functions);
        screen.mCancleBtn.Clicked.Add(screen.onCloseSubUI);
        screen.mShowTextContent = functions.Input("Results and errors", MailParts.TinySize, multiline: true).Growing(minHeight: MailParts.InputHeight);
        screen.mShowTextContent.TextLabel!.Color = Look.QuietText;
        Status.DeleteRemark = " on the service. The list follows at the next start";
        AddList(list.Column().Growing().Column(list.Spacing).Growing().Hidden());
        return screen;
    }

    /// <summary>
    /// The parent of the button group tells which form is being confirmed. An empty mail ID stops
    /// only the operating form; any other confirmation goes to the base method.
    /// </summary>
    protected override void OnConfirmed()
    {
        if (screen.mBtnGroup.Transform.Parent == screen.mOperatingMailUI.Transform && screen.mMailIdInput!.Text == "")
            Status.Show("The field was empty, so nothing was done.");
        else
            base.OnConfirmed();
    }

    /// <summary>
    /// Acts on changes between two frames. From no mail to an open one, it waits for an answer if
    /// the mail is unread or its content is still to come; a read mail with an empty contentId
    /// needs no wait. From one mail object to another without content, it queries the details
    /// again.
    /// </summary>
    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        // Opening a mail marks it read and fetches its content.
        if (shownMail == null && mails.mCurShowMail is { readStatus: false } or { content: null or "", contentId: not "" })
            Status.Await();
        // An update replaces the open mail with one that lacks the fetched content.
        if (shownMail != null && mails.mCurShowMail is { content: null or "" } updated && updated != shownMail)
            ORVKStageMailSDK.Instance.queryMailDetailInfo(updated.mailId, roleId: 0);
        // Has to stay last: the checks above need the mail of the previous frame. Storing the new
        // one here also limits the query to one for each replacement, not one for each frame.
        shownMail = mails.mCurShowMail;
    }

    private void AddFunctionButtons(Stack rows)
    {
        screen.mCellBox = rows.SceneObject;
        Stack row = null!;
        foreach ((int index, EnumFunctionType function) in MailFunctions.All.Keys.Index())
        {
            // Indexes 0, 4, 8 and so on open a new row. Index 0 does so too, which sets row before
            // its first use.
            if (index % ButtonsPerRow == 0)
                row = rows.Row(MailParts.Gap);
            Button button = MailFunctions.AddButton(row, function).Watched(() => OnFunction(function));
            // Added first: once the SDK is finished, the self-test can no longer be stopped.
            if (function == EnumFunctionType.EFT_FinishMail)
                button.Clicked.Add(() => RunSelfTest(run: false));
            // SetEFType ties the button to its function, so it comes after the view has its button
            // and caption and after the handler that stops the self-test.
            var view = button.SceneObject.Add<FunctionBtnShow>();
            view.mFuncBtn = button;
            view.mBtnText = button.Caption();
            view.SetEFType(function, screen);
        }

        // Goes into the last row that the loop opened: with nine functions it stands beside the
        // ninth, with eight it is the fifth button of the second row.
        Button selfTest = row.SmallButton("Start self-test", Look.Violet);
        selfTest.Clicked.Add(() => RunSelfTest(!isSelfTestRunning));
        selfTestCaption = selfTest.Caption();
    }

    private void AddList(Stack list)
    {
        // HasMails reads the active state of this very object, so the list must stay a single
        // object that is shown and hidden as a whole.
        screen.mMailShowUI = list.SceneObject;
        mails = list.SceneObject.Add<mailShowUI>();
        Stack head = list.Row(MailParts.Gap).Sized(0, MailParts.ButtonHeight), counts = head.Column(spacing: 0).Sized(PageWidth, 0);
        mails.mAllcountText = counts.Text("", Look.SmallSize);
        mails.mUnreadCountText = counts.Text("", Look.SmallSize, Look.Gold);
        mails.mSelectAllBtn = head.SmallButton("Select all", Look.Blue);
        mails.mReadBtn = head.SmallButton("Mark read", Look.Green).Watched(OnSelectionCommand);
        mails.mDeleteBtn = head.SmallButton("Delete", Look.Red).Watched(OnSelectionCommand);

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
        mails.mCheckTJBtn!.Watched(OnPollOpened);
    }

    private void OnPollOpened()
    {
        // While an answer is still due, the wait starts only when the form's button is clicked.
        // Otherwise the results are requested at once.
        if (MailDataCache.GetInstance().bNeedReplyStatistic(mails.mCurShowMail))
        {
            mails.mStatisticsShow.mFuncBtn.Clicked.Add(() => Status.Await(updateText: "Your answer is counted. Open the poll again to see the results."));
            return;
        }

        // The list screen only opens the reply form, so the button would do nothing once the poll is answered or over.
        ORVKStageMailSDK.Instance.GetMailStatisticInfo(mails.mCurShowMail!.statisticData!.statisticId);
        Status.Await();
    }

    /// <summary>
    /// Starting needs a ready client, but stopping skips that check, so the finish button can stop
    /// the test in any state. The flag changes only after the check, so a refused start leaves the
    /// caption and the next click as they were.
    /// </summary>
    private void RunSelfTest(bool run)
    {
        if (run && !CheckReady())
            return;
        isSelfTestRunning = run;
        selfTestCaption.Text = run ? "Stop self-test" : "Start self-test";
        Status.Show(run ? "The self-test sends, reads and deletes mails until you stop it." : "The self-test is stopped.");
        if (run)
            ORVKStageMailSDK.Instance.HandleAutoTest();
        else
            ORVKStageMailSDK.Instance.HandleStopAutoTest();
    }
}
