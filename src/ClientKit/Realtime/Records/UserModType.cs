namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The moderator roles a user can have.</summary>
public class UserModType
{
    public const int ORVKUserModTypeDefault = 0;
    public const int ORVKUserModTypeMod = 1;
    public const int ORVKUserModTypeGM = 2;
}
