namespace Plugins.ORVKChatSDKV2;

/// <summary>A player's profile as shown in the chat.</summary>
[Serializable]
public class ORVKUserInfo(string userId, string userName, string headPicUrl, int allianceRank, int serverId = 0, int cityLevel = 0, int lordLevel = 0,
    ORVKLanguage language = ORVKLanguage.EN, string allianceId = "", string allianceShortName = "", string extraUserInfo = "", long lastUpdateTime = -1)
{
    public string userId = userId;
    public string userName = userName;
    public string headPicUrl = headPicUrl;
    public long lastUpdateTime = lastUpdateTime;
    public int serverId = serverId;
    public int cityLevel = cityLevel;
    public ORVKLanguage language = language;
    public int lordLevel = lordLevel;
    public string allianceId = allianceId;
    public string allianceShortName = allianceShortName;
    public int allianceRank = allianceRank;
    public string extraUserInfo = extraUserInfo;

    public void setAllianceId(string allianceId) => this.allianceId = allianceId;

    public void setAllianceShortName(string allianceShortName) => this.allianceShortName = allianceShortName;
}
