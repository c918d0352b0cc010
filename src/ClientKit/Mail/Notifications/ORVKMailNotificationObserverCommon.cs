namespace Plugins.ORVKStageMailSDK;

/// <summary>What both kinds of observer share. Every observer method is called from <c>notifyQueue</c>, on the thread that calls it.</summary>
public interface ORVKMailNotificationObserverCommon
{
    /// <summary>The link has logged in and the first load begins. Comes again after every reconnect, unlike <see cref="notifyFinishMailSDKInit"/>.</summary>
    void notifyStartMailSDKInit();

    /// <summary>Start-up has finished: commands are accepted from now on.</summary>
    void notifyFinishMailSDKInit();

    /// <summary>The game should forget its paging marks.</summary>
    void notifyGameResetTimeMarks();
}
