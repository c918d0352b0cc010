namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Receives text frames on the main thread: those whose "cmd" is listed by <see cref="GetCmds"/>, and those without a "cmd".</summary>
public interface IMessageHandler
{
    string[]? GetCmds();
    void OnRawMessage(string message);
    void OnCmdMessage(string cmd, string message);
}
