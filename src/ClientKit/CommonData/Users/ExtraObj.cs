namespace Plugins.ORVKCommonDataSDK;

/// <summary>The parsed form of <see cref="UserInfo.extra"/>.</summary>
public sealed class ExtraObj
{
    public GameSetPermissions? gameSetPermissions;
    public UserSetting? userSetting;
    public HeadBoxDecorations? headBoxDecorations;
}

public sealed class GameSetPermissions;

public sealed class UserSetting;

/// <summary>The icons around an avatar frame.</summary>
public sealed class HeadBoxDecorations
{
    public string? leftTopIcon;
    public string? topCenterIcon;
    public string? rightTopIcon;
    public string? leftBottomIcon;
    public string? bottomCenterIcon;
    public string? rightBottomIcon;
}
