using Engine.Application;

namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>A user's additional chat details, such as bubble style, title and channels.</summary>
[Serializable]
public class UserExtraInfo
{
    public int messageBubbleId;
    public int headBoxImageId;
    public int isCustomHeadPic;
    public string? jobTitle;
    public string? jobTitleIcon;
    public int officialPosition;
    public int officialId;
    public int _monthCardEnable;
    public int modGMFlag;
    public int crossServerId;
    public string? notifyToken;
    public string? seasonChatId;
    public string? seasonId;
    public string? tvtChatId;
    public string? corpsId;
    public string? campId;
    public Dictionary<string, ChannelData>? channelList;

    public override string ToString() =>
        $"messageBubbleId: {messageBubbleId}, headBoxImageId: {headBoxImageId}, isCustomHeadPic: {isCustomHeadPic}, jobTitle: {jobTitle}, "
        + $"jobTitleIcon: {jobTitleIcon}, officialPosition: {officialPosition}, officialId: {officialId}, _monthCardEnable: {_monthCardEnable}, "
        + $"modGMFlag: {modGMFlag}, crossServerId: {crossServerId}, notifyToken: {notifyToken}, seasonChatId: {seasonChatId}, seasonId: {seasonId}, "
        + $"channelList: {(channelList == null ? null : Json.Write(channelList, JsonStyle.Members))}";
}

/// <summary>A chat channel that the user belongs to until its end time.</summary>
[Serializable]
public class ChannelData
{
    public string? channelId;
    public string? endTime;
    public int battleType;
}
