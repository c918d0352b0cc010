/*
 * Builds the controls that the live mail client's test screen and mail list expect, and assigns
 * them to the fields of both. BuildScene creates the screen before the buttons, paging and log
 * that it receives, and the list component before AddList fills it. Clicks are also watched, so
 * that the panel can report progress in its status line. OnLateFrame follows the screen's movement
 * of the log, and OnLogWritten picks failures and upload results out of the engine log.
 * OnDestroyed removes that listener and restores the screen side.
 */
using Engine.Application;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Package.Runtime.MiniRunTime.DebugDemo;
using Plugins.ORVKStageMailSDK;

namespace Outpost;

/// <summary>The test scene of the live mail client.</summary>
public sealed class LiveMailPanel : MailPanel
{
    /// <summary>
    /// Read when the panel is created, before the test scene is built, so that OnDestroyed can put
    /// the old value back.
    /// </summary>
    private readonly ScreenSide formerSide = Screen.Side;
    private MiniGameUI screen = null!;
    private MailListMini mails = null!;
    private UiRectangle log = null!, logFrame = null!;
    private Label expandCaption = null!;

    protected override string Help =>
        "Click a mail to read it (again, if its content had to be fetched). Send one to 10000000401 to see a push arrive.";

    protected override string NoMailsText => "No mails so far.";

    protected override bool IsReady => MailControllerMini.getInstance().isInited;

    /// <summary>
    /// Only listed mails count: the cell template and the detail sheets hang from ListSide, outside
    /// this box.
    /// </summary>
    protected override bool HasMails => mails.mMailBtnCellBox.Transform.ChildCount > 0;

    protected override MailFunctionScreen BuildScene(Stack scene, Stack functions, Stack list)
    {
        // CanvasSetup rescales the canvas that it is given. A nested one keeps the game's scale whatever its fitter says.
        var canvas = scene.SceneObject.Add<Canvas>();
        canvas.Order = 1;
        scene.SceneObject.Add<CanvasFitter>().Match = 0.5f;
        scene.SceneObject.Add<CanvasSetup>().canvas = canvas;

        screen = scene.SceneObject.Add<MiniGameUI>();
        screen.mainGameUI = functions.SceneObject;
        AddFunctionButtons(functions.Row(MailParts.Gap));
        AddPaging(functions.Row(MailParts.Gap));
        Stack forms = functions.Column(functions.Spacing).Growing();
        MailForms.AddCommon(forms, screen, groupBottom: -33);
        // The screen shifts the buttons by their form's own x, which this pivot keeps at 0.
        foreach (SceneObject form in (SceneObject[])[screen.mStartMainUI, screen.mSendMailUI])
            form.Transform.Rectangle().Pivot = Vector2.UnitY;
        AddLog(forms);

        mails = scene.SceneObject.Add<MailListMini>();
        AddList(list);
        // The older panel's store may have switched the SDK's console output off.
        ORVKMailSDKLog.DEBUG = true;
        Log.Written += OnLogWritten;
        return screen;
    }

    // The screen expands the log by moving it. The frame moves the other way, and the log gets the room of the mail list instead.
    protected override void OnLateFrame()
    {
        base.OnLateFrame();
        float y = log.AnchoredPosition.Y;
        // The two offsets cancel out once the frame has followed: with the log at 100 the frame
        // belongs at -100. The rest therefore runs only after the log has moved.
        if (logFrame.AnchoredPosition.Y == -y)
            return;
        logFrame.AnchoredPosition = new(0, -y);
        // The list gives way only at exactly the expanded position. The caption below names what
        // the next click will do.
        ListSide.SceneObject.Active = y != MiniGameUI.LogExpandedY;
        expandCaption.Text = ListSide.SceneObject.Active ? "Expand" : "Shrink";
    }

    protected override void OnDestroyed()
    {
        // The log's event outlives the panel, and a listener left behind would write to a
        // destroyed screen.
        Log.Written -= OnLogWritten;
        Screen.Side = formerSide;
        base.OnDestroyed();
    }

    private void AddFunctionButtons(Stack row)
    {
        screen.funcionBtnBox = row.SceneObject;
        foreach (EnumFunctionType function in MiniGameUI.mFTToText.Keys)
        {
            Button button = MailFunctions.AddButton(row, function, function == EnumFunctionType.EFT_FinishMail ? " (no effect)" : "");
            // The loop variable is new in each round, so each handler passes on the function of
            // its own button.
            button.Watched(() => OnFunction(function));
            var view = button.SceneObject.Add<FunctionBtnShowMini>();
            view.mFuncBtn = button;
            view.mBtnText = button.Caption();
            screen.CellRecycleList.Add(button.SceneObject);
        }
    }

    private void AddPaging(Stack row)
    {
        // The four shares add up to 8, of which the list of types gets 3.6, as it holds the
        // longest text.
        screen.getMailTypeListInput = Captioned("Mail types", share: 3.6f).SmallInput("Types");
        screen.getMailNumInput = Captioned("Page size", share: 1.2f).SmallInput("Count");
        // Only tells the player; the text stays as typed. An empty field, "2.5" and a number too
        // large for an int all bring up the message, while "-5" does not.
        screen.getMailNumInput.EditingEnded.Add(text =>
        {
            if (!int.TryParse(text, out _))
                screen.ShowLogContent("The page size must be a whole number. The last valid one stays.");
        });
        // The blank caption takes up the same height as the real ones, which puts the buttons
        // level with the input fields.
        screen.getMailUp = Captioned(" ", share: 1.5f).SmallButton("Page up", Look.Blue).Watched(OnPaged).Sized(0, MailParts.InputHeight);
        screen.getMailDown = Captioned(" ", share: 1.7f).SmallButton("Page down", Look.Blue).Watched(OnPaged).Sized(0, MailParts.InputHeight);

        Stack Captioned(string caption, float share)
        {
            Stack column = row.Column(spacing: 0).Growing(share);
            column.Note(caption);
            return column;
        }
    }

    private void AddLog(Stack parent)
    {
        const float buttonWidth = 120;
        // Two rectangles, because the layout sets the position of the outer one. The inner one is
        // free to move against the log.
        logFrame = parent.Fill<UiRectangle>("Log").Growing(minHeight: MailParts.ButtonHeight + Look.Gap).Fill<UiRectangle>("Frame");
        TextField field = screen.mShowTextContent = logFrame.Input("Messages of the test screen", Look.SmallSize, multiline: true);
        // Keeps the text clear of the button in the upper right corner.
        field.TextLabel!.Rectangle.EdgeMax -= new Vector2(buttonWidth, 0);
        log = field.Rectangle();
        // Starts collapsed, and the first late frame moves the frame to match.
        log.AnchoredPosition = new(0, MiniGameUI.LogCollapsedY);

        Button expand = field.SmallButton("Expand", Look.QuietText).Named("expandBtn").AtTop(1, 1, MailParts.Gap, 0);
        expand.Rectangle().SizeDifference = new(buttonWidth, MailParts.InputHeight);
        // The button is centred on the right edge, so half its width, 60, brings it inside and the
        // gap keeps it off the border.
        expand.Rectangle().AnchoredPosition -= new Vector2(buttonWidth / 2 + MailParts.Gap, 0);
        expandCaption = expand.Caption();
    }

    private void AddList(Stack list)
    {
        // The upper row acts on the whole list, the lower one on the ticked mails.
        Stack all = list.Row(MailParts.Gap), selected = list.Row(MailParts.Gap);
        mails.mUnreadCountText = all.Text("", color: Look.Gold).Growing();
        mails.mSelectAllBtn = all.SmallButton("Delete all read", Look.Red).Watched();
        mails.updateLockMailList = all.SmallButton("Load locked", Look.Blue).Watched();
        mails.uploadTest = all.SmallButton("Upload test", Look.Violet).Watched();
        mails.mReadBtn = selected.SmallButton("Mark read", Look.Green).Watched(OnSelectionUsedUp);
        mails.mDeleteBtn = selected.SmallButton("Delete", Look.Red).Watched(OnSelectionUsedUp);
        // Lock and unlock leave the ticks on, unlike the two commands above, which use up the
        // selection.
        mails.lockMail = selected.SmallButton("Lock", Look.Gold).Watched(OnSelectionCommand);
        mails.unlockMail = selected.SmallButton("Unlock", Look.Gold).Watched(OnSelectionCommand);
        mails.mMailBtnCellBox = list.Scroll(MailViews.CellGap).SceneObject;
        // The button sits on the row itself, so its object is the whole cell. The template stays
        // outside the scrolled box, where it would count as a mail.
        mails.MailInfoShow = MailViews.Cell<MailInfoBtnShowMini>(ListSide).mFuncBtn.Watched().SceneObject;
        // Comes last, so that the sheets cover the list and its buttons.
        MailViews.AddDetail(ListSide, mails);
    }

    // The screen clears its selection but not the ticks, which would stay on after a failed command.
    private void OnSelectionUsedUp()
    {
        // Silently, because the cells would otherwise react as if the player had unticked them one
        // by one.
        foreach (Toggle tick in mails.mMailBtnCellBox.GetAllBelow<Toggle>())
            tick.SetSilently(false);
        OnSelectionCommand();
    }

    // Paging continues from a listed mail, and sends nothing without one.
    private void OnPaged()
    {
        // With mails listed, the status waits for an answer. Without one, CheckReady decides
        // whether the hint about the empty list applies.
        if (HasMails)
            Status.Await();
        else if (CheckReady())
            Status.Show("There is no mail to page from.");
    }

    // The live client's errors and the upload's result go only to the engine log, which a player doesn't see.
    private void OnLogWritten(LogEntry entry)
    {
        // Each entry is checked for a failure; only those with the upload prefix go further.
        Status.WatchForFailure(entry.Text);
        if (!entry.Text.StartsWith(MailListMini.UploadLogPrefix, StringComparison.Ordinal))
            return;
        screen.ShowLogContent(entry.Text);
        // The comma belongs to the search text: without it, a code such as 10 or 100 would pass
        // for 1.
        if (entry.Text.Contains("\"code\":1,", StringComparison.Ordinal))
            Status.Show("The test file is uploaded.");
        else if (CheckReady())
            Status.Show("The upload has failed: the service is out of reach or has refused.", Look.Red);
    }
}
