namespace Plugins.ORVKCommonDataSDK;

/// <summary>What a user's record holds beyond its columns.</summary>
public sealed class ExtraObj
{
    public GameSetPermissions? gameSetPermissions;
    public UserSetting? userSetting;
    public HeadBoxDecorations? headBoxDecorations;
}

public sealed class GameSetPermissions;

public sealed class UserSetting;

/// <summary>The icons around a head box.</summary>
public sealed class HeadBoxDecorations
{
    public string? leftTopIcon;
    public string? topCenterIcon;
    public string? rightTopIcon;
    public string? leftBottomIcon;
    public string? bottomCenterIcon;
    public string? rightBottomIcon;
}
