namespace Plugins.ORVKWsCommonSDK;

/// <summary>The version and commit hash of the websocket SDK.</summary>
public class ORVKConstant
{
    public const string VERSION = "v2.0.64";
    public const string SHA_CODE = "efe451ed98c5cab91105483a4bfa5ed10b0d0ef2";
}
