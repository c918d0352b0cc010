namespace Plugins.ORVKCommonDataSDK;

[Serializable]
public sealed class UserExtraInfo
{
    public int messageBubbleId;
    public int headBoxImageId;
    public int isCustomHeadPic;
    public string? jobTitle;
    public string? jobTitleIcon;
    public int officialPosition;
    public int officialId;
    public int monthCardEnable;
    public int modGMFlag;
    public int crossServerId;
    public string? notifyToken;
    public string? seasonChatId;
    public string? seasonId;
    public Dictionary<string, ChannelData>? channelList;
    public string? channelListStr;
    public Dictionary<string, int>? topEnable;
    public int isHeadBoxGif;
    public int isTitleIconGif;

    public bool IsHeadBoxGif => isHeadBoxGif == 1;

    public bool IsTitleIconGif => isTitleIconGif == 1;

    public override string ToString() =>
        $"messageBubbleId: {messageBubbleId}, headBoxImageId: {headBoxImageId}, isCustomHeadPic: {isCustomHeadPic}, " +
        $"jobTitle: {jobTitle}, jobTitleIcon: {jobTitleIcon}, officialPosition: {officialPosition}, officialId: {officialId}, " +
        $"monthCardEnable: {monthCardEnable}, modGMFlag: {modGMFlag}, crossServerId: {crossServerId}, notifyToken: {notifyToken}, " +
        $"seasonChatId: {seasonChatId}, seasonId: {seasonId}, channelList: {channelList}, channelListStr: {channelListStr}";
}

[Serializable]
public sealed class ChannelData
{
    public const int BATTLE_RED = 1;
    public const int BATTLE_BLUE = 2;

    public string? channelId;
    public string? endTime;
    public int battleType;

    public override string ToString() => $"channelId: {channelId}, endTime: {endTime}, battleType: {battleType}";
}
