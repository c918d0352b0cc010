namespace QUON.Common;

/// <summary>The versions that shipped with the application, read from "client_version.json".</summary>
public class ClientVersion
{
    public string? appVersion = "";
    public string? resVersion = "";
    public string? cfgVersion = "";
    public string? protoVersion = "";
    /// <summary>The environment's name; part of the content URLs unless it is empty.</summary>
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
