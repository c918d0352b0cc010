using Plugins.ORVKStageWebSocketSDK;

namespace ClientKit.Tests.Realtime;

/// <summary>Records the text frames that it receives.</summary>
internal sealed class TextHandler(string[]? commands) : IMessageHandler
{
    public List<string> Received { get; } = [];

    public string[]? GetCmds() => commands;

    public void OnRawMessage(string message) => Received.Add("raw " + message);

    public void OnCmdMessage(string cmd, string message) => Received.Add(cmd + " " + message);
}
