namespace Plugins.ORVKChatSDKV2;

/// <summary>The chat UI's layout options. Each field is a flag, 0 or 1.</summary>
[Serializable]
public class ORVKGameConfig(int isBackButtonLeftBottom = 0, int isRightAngleAvatar = 1, int isShowSubTab = 1, int isHorizontalLayout = 1)
{
    public int isBackButtonLeftBottom = isBackButtonLeftBottom;
    public int isRightAngleAvatar = isRightAngleAvatar;
    public int isShowSubTab = isShowSubTab;
    public int isHorizontalLayout = isHorizontalLayout;

    public static ORVKGameConfig? fromJson(string? message) => JsonHelper.fromJson<ORVKGameConfig>(message);

    public static string? toJson(ORVKGameConfig? gameConfig) => JsonHelper.toJson(gameConfig);
}
