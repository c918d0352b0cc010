namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Takes text frames: those with one of its commands, and those without any.</summary>
public interface IMessageHandler
{
    string[]? GetCmds();
    void OnRawMessage(string message);
    void OnCmdMessage(string cmd, string message);
}
