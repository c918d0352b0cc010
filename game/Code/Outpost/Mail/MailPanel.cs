using System.Collections;
using Engine.Application;
using Engine.Text;
using Package.Runtime.DebugDemo;
using Plugins.ORVKCommonDataSDK;
using Plugins.ORVKStageMailSDK;

namespace Outpost;

/// <summary>The frame around one of the mail SDK's test scenes: a card for the help and the functions, and a card for the mails.</summary>
public abstract class MailPanel : Panel, IToured, IEventHandler
{
    private const float MinListHeight = 600, FailureSeconds = 6;
    private const string FailureMark = "-err:";

    private MailFunctionScreen screen = null!;
    private Label emptyText = null!, failureText = null!;
    private float failureShownUntil;
    private (bool IsFormOpen, bool HasMails)? shownState;

    protected abstract string Help { get; }

    /// <summary>Whether the list card has something to show.</summary>
    protected abstract bool HasMails { get; }

    protected UiRectangle ListSide { get; private set; } = null!;

    public override void Build(Stack body)
    {
        // The chat panel leaves its identity there, and the common-data SDK refuses a second one.
        CommonDataSDK.Destroy();

        // Inactive until all fields are set: the creation hooks read them.
        Stack scene = body.Sides().Growing().Hidden();
        Stack functions = scene.Card().Growing();
        functions.Note(Help);
        // Not a stack: the detail and statistics views lie on top of the card.
        ListSide = scene.Fill<UiRectangle>("Mails").Growing(minHeight: MinListHeight);
        Stack list = ListSide.Card();
        emptyText = ListSide.Text("", color: Look.QuietText, anchor: TextAnchor.MiddleCenter);
        screen = BuildScene(scene, functions, list);
        failureText = functions.Text("That didn't work: the mail service is out of reach or has refused.", Look.SmallSize, Look.Red).Hidden();
        list.Text("未读 unread    已读 read    已锁 locked    未锁 unlocked    顶 on top", MailParts.TinySize, Look.QuietText, TextAnchor.MiddleCenter);
        scene.SceneObject.Active = true;
        CustomEventManager.GetInstance().AddEventListener(CustomEventType.OnNotifyErrorLog, this);
    }

    void IEventHandler.OnEvent(string type, object? data) => WatchForFailure(data as string);

    public virtual IEnumerator Tour()
    {
        screen.OnHandleFunction(EnumFunctionType.EFT_StartMail);
        screen.mConfirmBtn.Clicked.Invoke();
        yield return Wait.Until(() => ListSide.SceneObject.GetBelow<MailCellView>() != null);
        Log.Info($"{GetType().Name} lists mails");
    }

    /// <summary>Fills the two cards, and adds the test screens with their fields set.</summary>
    protected abstract MailFunctionScreen BuildScene(Stack scene, Stack functions, Stack list);

    // A failed command has no callback, only a line in the SDK's error log, which also gets mere traces.
    protected void WatchForFailure(string? line)
    {
        if (line != null && line.Contains(FailureMark, StringComparison.Ordinal))
            failureShownUntil = Time.Real + FailureSeconds;
    }

    // IsInited logs a line at each call, so it is asked only when the answer can have changed.
    protected override void OnFrame()
    {
        failureText.SceneObject.Active = Time.Real < failureShownUntil;
        (bool, bool) state = (screen.mStartMainUI.Active, HasMails);
        if (state == shownState)
            return;
        shownState = state;
        emptyText.Text = HasMails ? ""
            : ORVKStageMailSDK.Instance.IsInited() ? "No mails so far.\nIf none come, the mail service is out of reach."
            : "Press Start and confirm the form\nto open the mailbox.";
    }

    protected override void OnDestroyed()
    {
        CustomEventManager.GetInstance().RemoveEventListener(this);
        ORVKStageMailSDK.Instance.HandleStopAutoTest();
        ORVKStageMailSDK.Instance.destroyMailSDK();
        MailDataCache.GetInstance().ResetMe();
    }
}
