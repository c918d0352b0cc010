using Package.Runtime.CommonUtils;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>A user's profile, as sent by the user service and stored in the local database.</summary>
[Serializable, Table("table_user")]
public sealed class UserInfo
{
    public static string TAG = "UserInfo";

    /// <summary>The current version of the record format.</summary>
    public const int DATA_VERSION = 1;

    [Column("dataVersion")] public int dataVersion = DATA_VERSION;
    /// <summary>True once another instance has replaced this one in the memory cache.</summary>
    public bool dirty;
    [Column("userId"), PrimaryKey] public string? userId;
    [Column("roleType")] public int roleType;
    [Column("gameEventId")] public string? gameEventId;
    [Column("appId")] public string? appId;
    [Column("userName")] public string? userName;
    [Column("headPicUrl")] public string? headPicUrl;
    /// <summary>Not stored: 0 for a player who is known from an earlier start.</summary>
    public int isCustomHeadPic;
    /// <summary>When the service last updated the record; 0 or less if it was never fetched.</summary>
    [Column("lastUpdateTime")] public long lastUpdateTime;
    [Column("serverId")] public int serverId = -1;
    [Column("allianceId")] public string? allianceId;
    [Column("allianceShortName")] public string? allianceShortName;
    [Column("allianceRank")] public int allianceRank;
    [Column("cityLevel")] public int cityLevel;
    [Column("sVipLevel")] public int sVipLevel;
    [Column("vipLevel")] public int vipLevel;
    [Column("paidlevel")] public int paidlevel;
    [Column("userLanguage")] public string? userLanguage;
    [Column("lordLevel")] public int lordLevel;
    /// <summary>JSON of <see cref="extraObj"/>.</summary>
    [Column("extra")] public string? extra;
    public ExtraObj? extraObj;
    [Column("destroyed")] public int destroyed;
    /// <summary>Not stored: 0 for a player who is known from an earlier start.</summary>
    public long banEndTime;
    [Column("crossServerId")] public int crossServerId;
    [Column("originalServerId")] public int originalServerId;
    [Column("currentServerId")] public int currentServerId;
    [Column("registerServerId")] public int registerServerId;
    [Column("instanceServerId")] public int instanceServerId;
    [Column("headBoxImageUrl")] public string? headBoxImageUrl;
    [Column("headBoxType")] public int headBoxType;
    [Column("messageBubbleId")] public int messageBubbleId;
    [Column("modGMFlag")] public int modGMFlag;
    [Column("kingdomOfficialId")] public int kingdomOfficialId;
    [Column("allianceOfficialId")] public int allianceOfficialId;
    [Column("allianceFullName")] public string? allianceFullName;
    [Column("allianceFlagIconUrl")] public string? allianceFlagIconUrl;
    [Column("previousSyncChannelTime")] public long previousSyncTime;
    [Column("registerTime")] public long registerTime;
    [Column("gender")] public int gender;
    [Column("country")] public string? country;

    public UserInfo()
    {
    }

    /// <summary>Creates a placeholder for a user who hasn't been fetched yet.</summary>
    public UserInfo(string? userId) => this.userId = userId;

    public bool Destroyed => destroyed == 1;

    /// <summary>Whether the avatar frame is animated.</summary>
    public bool isGifHeadBox => headBoxType == 1;

    internal UserInfo Copy() => (UserInfo)MemberwiseClone();

    public override string ToString() =>
        $"dataVersion: {dataVersion}, userId: {userId}, userName: {userName}, headPicUrl: {headPicUrl}, " +
        $"isCustomHeadPic: {isCustomHeadPic}, lastUpdateTime: {lastUpdateTime}," +
        $" serverId: {serverId}, allianceId: {allianceId}," +
        $" allianceShortName: {allianceShortName}, allianceRank: {allianceRank}," +
        $" cityLevel: {cityLevel}, userLanguage: {userLanguage}," +
        $" lordLevel: {lordLevel},  extra: {extra}, destroyed: {destroyed}, banEndTime: {banEndTime}" +
        $"vipLevel: {vipLevel},allianceFullName: {allianceFullName},allianceFlagIconUrl: {allianceFlagIconUrl}" +
        $"registerTime: {registerTime},gender: {gender},country: {country}";
}
