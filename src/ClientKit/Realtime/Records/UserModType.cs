namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The kinds of moderators.</summary>
public class UserModType
{
    public const int ORVKUserModTypeDefault = 0;
    public const int ORVKUserModTypeMod = 1;
    public const int ORVKUserModTypeGM = 2;
}
