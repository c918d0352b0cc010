namespace QUON.Common;

/// <summary>The server at which the player logs in.</summary>
public class ServerInfo
{
    /// <summary>The distribution channel.</summary>
    public string key = "";
    public string ip = "";
    public int port;

    public override string ToString() => $"key: {key}, ip: {ip}, port: {port}";
}
