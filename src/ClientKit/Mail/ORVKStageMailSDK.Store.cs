namespace Plugins.ORVKStageMailSDK;

// The older API, served by the local store. Unless the store has been started it refuses everything but resetTimeMarks.
public sealed partial class ORVKStageMailSDK
{
    private MailController? Store => isInited ? MailController.getInstance() : null;

    /// <summary>Makes the next page queries start from the newest mails again. Answered by <c>notifyGameResetTimeMarks</c>.</summary>
    public void resetTimeMarks() => Store?.OnReset();

    /// <summary>Has no effect; kept for existing game code.</summary>
    public void queryMailListDetailInfo(string[]? mailIds)
    {
    }
}
