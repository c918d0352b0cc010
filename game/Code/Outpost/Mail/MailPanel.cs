using System.Collections;
using Engine.Application;
using Engine.Text;
using Package.Runtime.DebugDemo;
using Package.Runtime.MiniRunTime;
using Plugins.ORVKStageMailSDK;

namespace Outpost;

/// <summary>The frame around one of the mail SDK's test scenes: a card for the help and the functions, and a card for the mails.</summary>
public abstract class MailPanel : Panel, IToured
{
    private const float MinListHeight = 600;
    private const string Closed = "The mailbox is closed.", PressStart = "Press Start first, and confirm the form.", FillIn = "Fill in the form";

    private MailFunctionScreen screen = null!;
    private MailListScreen mails = null!;
    private Label emptyText = null!;
    private (bool IsFormOpen, bool HasMails)? shownState;
    private bool isOpened;

    // As they were before this frame's click.
    private string formerLog = "";
    private bool hadSelection;

    protected abstract string Help { get; }

    /// <summary>Fills the list card from the start until the first mails arrive.</summary>
    protected abstract string NoMailsText { get; }

    /// <summary>Whether the list card has something to show.</summary>
    protected abstract bool HasMails { get; }

    /// <summary>Whether start-up has finished, so that commands are accepted.</summary>
    protected abstract bool IsReady { get; }

    protected UiRectangle ListSide { get; private set; } = null!;

    protected MailStatus Status { get; private set; } = null!;

    public override void Build(Stack body)
    {
        Status = MailStatus.AddTo(SceneObject.GetAbove<PanelScreen>()!.Heading);
        Status.Show(Closed);

        // Inactive until all fields are set: the creation hooks read them.
        Stack scene = body.Sides().Growing().Hidden();
        Stack functions = scene.Card().Growing();
        functions.Note(Help);
        // Not a stack: the detail and statistics views lie on top of the card.
        ListSide = scene.Fill<UiRectangle>("Mails").Growing(minHeight: MinListHeight);
        Stack list = ListSide.Card();
        emptyText = ListSide.Text("", color: Look.QuietText, anchor: TextAnchor.MiddleCenter);
        screen = BuildScene(scene, functions, list);
        mails = scene.SceneObject.GetBelow<MailListScreen>(inactive: true)!;
        list.Text("总数 total    未读 unread    已读 read    已锁 locked    未锁 unlocked    顶 on top", MailParts.TinySize, Look.QuietText, TextAnchor.MiddleCenter);
        scene.SceneObject.Active = true;
    }

    public virtual IEnumerator Tour()
    {
        yield return Wait.Until(() => ListSide.SceneObject.GetBelow<MailCellView>() != null && MailControllerMini.getInstance().isInited);
        yield return Press("Delete", expected: "Tick");
        yield return Press("Send a mail", expected: FillIn);
        screen.mReciverIdInput!.Text = "nobody";
        yield return Press("Confirm", expected: "Not a valid");
        screen.mReciverIdInput.Text = "7";
        yield return Press("Confirm", expected: "Sent to 7.");
        Log.Info($"{GetType().Name} lists mails");
    }

    /// <summary>Waits for the result of the command that a button has just sent, or says why the SDK has dropped it.</summary>
    internal void OnCommand()
    {
        if (CheckReady())
            Status.Await();
    }

    /// <summary>Fills the two cards, and adds the test screens with their fields set.</summary>
    protected abstract MailFunctionScreen BuildScene(Stack scene, Stack functions, Stack list);

    protected bool CheckReady()
    {
        if (!IsReady)
            Status.Warn(ORVKStageMailSDK.Instance.IsInited() ? "Not logged in yet: the mail service may be out of reach." : PressStart);
        return IsReady;
    }

    protected void OnSelectionCommand()
    {
        if (hadSelection)
            Status.Await();
        else if (CheckReady())
            Status.Show("Tick one or more mails first.", Look.Red);
    }

    protected void OnFunction(EnumFunctionType function)
    {
        if (screen.mBtnGroup.ActiveInTree)
        {
            // The screen has just cleared the listeners.
            screen.mConfirmBtn.Clicked.Add(OnConfirmed);
            Status.Show($"{FillIn} \"{MailFunctions.All[function].Caption}\" and confirm it.");
            return;
        }

        if (function == EnumFunctionType.EFT_FinishMail && !ORVKStageMailSDK.Instance.IsInited())
            Status.Show(Closed);
        else if (function == EnumFunctionType.EFT_GetLockedMail)
            OnCommand();
        else if (CheckReady())
            Status.Show(function == EnumFunctionType.EFT_StartMail ? "The mailbox is open already." : "This screen can't finish: Back closes the mailbox.");
    }

    protected virtual void OnConfirmed()
    {
        string log = screen.mShowTextContent.Text;
        if (log != formerLog && log.Split('\n')[^1].StartsWith("Error parsing input", StringComparison.Ordinal))
            Status.Show("Not a valid number: ids, types and counts must be whole numbers.", Look.Red);
        else
            Status.Await();
    }

    /// <summary>For the tour: presses a button and waits for the status.</summary>
    protected IEnumerator Press(string name, string expected)
    {
        yield return Wait.EndOfFrame;
        Press(name);
        yield return Wait.Until(() => Status.Text.StartsWith(expected, StringComparison.Ordinal));
    }

    protected override void OnStarted() => StartRoutine(OpenMailbox());

    // IsInited logs a line at each call, so it is asked only when the answer can have changed.
    protected override void OnLateFrame()
    {
        if (!isOpened)
            return;
        if (!screen.mBtnGroup.ActiveInTree && Status.Text.StartsWith(FillIn, StringComparison.Ordinal))
            Status.Show("Cancelled.");
        formerLog = screen.mShowTextContent.Text;
        hadSelection = mails.mSelectMailIds is [_, ..];
        (bool, bool) state = (screen.mStartMainUI.Active, HasMails);
        if (state == shownState)
            return;
        shownState = state;
        emptyText.Text = HasMails ? "" : ORVKStageMailSDK.Instance.IsInited() ? NoMailsText : "Press Start and confirm the form\nto open the mailbox.";
    }

    /// <summary>Confirms the start form as it is, so that the panel opens with mails in view.</summary>
    private IEnumerator OpenMailbox()
    {
        // The test screens set themselves up in their first frame.
        yield return Wait.EndOfFrame;
        Press("Start");
        Press("Confirm");
        isOpened = true;
    }

    private void Press(string name)
    {
        foreach (IPointerClick handler in SceneObject.GetAllBelow<Button>().Last(button => button.Name == name).SceneObject.GetAll<IPointerClick>())
            handler.PointerClicked(new());
    }

    protected override void OnDestroyed()
    {
        ORVKStageMailSDK.Instance.HandleStopAutoTest();
        ORVKStageMailSDK.Instance.destroyMailSDK();
        MailDataCache.GetInstance().ResetMe();
    }
}
