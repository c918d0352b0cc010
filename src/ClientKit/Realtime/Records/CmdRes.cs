namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The service's reply to a command, read from JSON text.</summary>
[Serializable]
public class CmdRes<T>
{
    public string? requestId;
    public string? cmd;
    public string? sendTime;
    public string? serverTime;
    public string? modelId;
    public string? gateway;
    public string? client;
    public string? clientid;
    public string? uid;
    public string? server;
    public string? pushtime;
    public T? data;
    public T? result;
}
