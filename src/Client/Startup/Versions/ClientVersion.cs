namespace QUON.Common;

/// <summary>The versions that the application's package came with: the file "client_version.json".</summary>
public class ClientVersion
{
    public string? appVersion = "";
    public string? resVersion = "";
    public string? cfgVersion = "";
    public string? protoVersion = "";
    /// <summary>The environment; part of the content's addresses when there is one.</summary>
    public string? env = "";
    public string? channel = "default";
    public GameNetType netType;
    public bool debug;

    public override string ToString() =>
        $"appVersion: {appVersion}, resVersion: {resVersion}, cfgVersion: {cfgVersion}, env: {env}, channel: {channel}, netType: {netType}, debug: {debug}";
}

public enum GameNetType
{
    Intranet = 0,
    Internet = 1,
}
