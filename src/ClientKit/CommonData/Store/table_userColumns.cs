using System.Data;
using Microsoft.Data.Sqlite;
using Plugins.ORVKCommonDataSDK;

namespace ORVKStageChatSDK.DB;

/// <summary>The columns of the user table and the mapping between rows and <see cref="UserInfo"/> records.</summary>
public sealed class table_userColumns : BaseColumns
{
    public const string TAG = nameof(table_userColumns);
    public const string TABLE_NAME = "table_user";
    public const string TABLE_NAME_HOLDER = "table_user{0}";

    public static readonly table_userFieldWrap DATA_VERSION_WRAP =
        IntColumn("dataVersion", static user => user.dataVersion, static (user, value) => user.dataVersion = value);
    public static readonly table_userFieldWrap USER_ID_WRAP =
        TextColumn("userId", static user => user.userId, static (user, value) => user.userId = value, "TEXT PRIMARY KEY");
    public static readonly table_userFieldWrap ROLE_TYPE_WRAP =
        IntColumn("roleType", static user => user.roleType, static (user, value) => user.roleType = value);
    public static readonly table_userFieldWrap GAME_EVENT_ID_WRAP =
        TextColumn("gameEventId", static user => user.gameEventId, static (user, value) => user.gameEventId = value);
    public static readonly table_userFieldWrap APP_ID_WRAP =
        TextColumn("appId", static user => user.appId, static (user, value) => user.appId = value);
    public static readonly table_userFieldWrap USER_NAME_WRAP =
        TextColumn("userName", static user => user.userName, static (user, value) => user.userName = value);
    public static readonly table_userFieldWrap HEAD_PIC_URL_WRAP =
        TextColumn("headPicUrl", static user => user.headPicUrl, static (user, value) => user.headPicUrl = value);
    public static readonly table_userFieldWrap LAST_UPDATE_TIME_WRAP =
        LongColumn("lastUpdateTime", static user => user.lastUpdateTime, static (user, value) => user.lastUpdateTime = value);
    public static readonly table_userFieldWrap SERVER_ID_WRAP =
        IntColumn("serverId", static user => user.serverId, static (user, value) => user.serverId = value);
    public static readonly table_userFieldWrap ALLIANCE_ID_WRAP =
        TextColumn("allianceId", static user => user.allianceId, static (user, value) => user.allianceId = value);
    public static readonly table_userFieldWrap ALLIANCE_SHORT_NAME_WRAP =
        TextColumn("allianceShortName", static user => user.allianceShortName, static (user, value) => user.allianceShortName = value);
    public static readonly table_userFieldWrap ALLIANCE_RANK_WRAP =
        IntColumn("allianceRank", static user => user.allianceRank, static (user, value) => user.allianceRank = value);
    public static readonly table_userFieldWrap CITY_LEVEL_WRAP =
        IntColumn("cityLevel", static user => user.cityLevel, static (user, value) => user.cityLevel = value);
    public static readonly table_userFieldWrap S_VIP_LEVEL_WRAP =
        IntColumn("sVipLevel", static user => user.sVipLevel, static (user, value) => user.sVipLevel = value);
    public static readonly table_userFieldWrap VIP_LEVEL_WRAP =
        IntColumn("vipLevel", static user => user.vipLevel, static (user, value) => user.vipLevel = value);
    public static readonly table_userFieldWrap PAIDLEVEL_WRAP =
        IntColumn("paidlevel", static user => user.paidlevel, static (user, value) => user.paidlevel = value);
    public static readonly table_userFieldWrap USER_LANGUAGE_WRAP =
        TextColumn("userLanguage", static user => user.userLanguage, static (user, value) => user.userLanguage = value);
    public static readonly table_userFieldWrap LORD_LEVEL_WRAP =
        IntColumn("lordLevel", static user => user.lordLevel, static (user, value) => user.lordLevel = value);
    public static readonly table_userFieldWrap EXTRA_WRAP =
        TextColumn("extra", static user => user.extra, static (user, value) => user.extra = value);
    public static readonly table_userFieldWrap DESTROYED_WRAP =
        IntColumn("destroyed", static user => user.destroyed, static (user, value) => user.destroyed = value);
    public static readonly table_userFieldWrap CROSS_SERVER_ID_WRAP =
        IntColumn("crossServerId", static user => user.crossServerId, static (user, value) => user.crossServerId = value);
    public static readonly table_userFieldWrap ORIGINAL_SERVER_ID_WRAP =
        IntColumn("originalServerId", static user => user.originalServerId, static (user, value) => user.originalServerId = value);
    public static readonly table_userFieldWrap CURRENT_SERVER_ID_WRAP =
        IntColumn("currentServerId", static user => user.currentServerId, static (user, value) => user.currentServerId = value);
    public static readonly table_userFieldWrap REGISTER_SERVER_ID_WRAP =
        IntColumn("registerServerId", static user => user.registerServerId, static (user, value) => user.registerServerId = value);
    public static readonly table_userFieldWrap INSTANCE_SERVER_ID_WRAP =
        IntColumn("instanceServerId", static user => user.instanceServerId, static (user, value) => user.instanceServerId = value);
    public static readonly table_userFieldWrap HEAD_BOX_IMAGE_URL_WRAP =
        TextColumn("headBoxImageUrl", static user => user.headBoxImageUrl, static (user, value) => user.headBoxImageUrl = value);
    public static readonly table_userFieldWrap HEAD_BOX_TYPE_WRAP =
        IntColumn("headBoxType", static user => user.headBoxType, static (user, value) => user.headBoxType = value);
    public static readonly table_userFieldWrap MESSAGE_BUBBLE_ID_WRAP =
        IntColumn("messageBubbleId", static user => user.messageBubbleId, static (user, value) => user.messageBubbleId = value);
    public static readonly table_userFieldWrap MOD_GMFLAG_WRAP =
        IntColumn("modGMFlag", static user => user.modGMFlag, static (user, value) => user.modGMFlag = value);
    public static readonly table_userFieldWrap KINGDOM_OFFICIAL_ID_WRAP =
        IntColumn("kingdomOfficialId", static user => user.kingdomOfficialId, static (user, value) => user.kingdomOfficialId = value);
    public static readonly table_userFieldWrap ALLIANCE_OFFICIAL_ID_WRAP =
        IntColumn("allianceOfficialId", static user => user.allianceOfficialId, static (user, value) => user.allianceOfficialId = value);
    public static readonly table_userFieldWrap ALLIANCE_FULL_NAME_WRAP =
        TextColumn("allianceFullName", static user => user.allianceFullName, static (user, value) => user.allianceFullName = value);
    public static readonly table_userFieldWrap ALLIANCE_FLAG_ICON_URL_WRAP =
        TextColumn("allianceFlagIconUrl", static user => user.allianceFlagIconUrl, static (user, value) => user.allianceFlagIconUrl = value);
    public static readonly table_userFieldWrap PREVIOUS_SYNC_CHANNEL_TIME_WRAP =
        LongColumn("previousSyncChannelTime", static user => user.previousSyncTime, static (user, value) => user.previousSyncTime = value);
    public static readonly table_userFieldWrap REGISTER_TIME_WRAP =
        LongColumn("registerTime", static user => user.registerTime, static (user, value) => user.registerTime = value);
    public static readonly table_userFieldWrap GENDER_WRAP =
        IntColumn("gender", static user => user.gender, static (user, value) => user.gender = value);
    public static readonly table_userFieldWrap COUNTRY_WRAP =
        TextColumn("country", static user => user.country, static (user, value) => user.country = value);

    /// <summary>All columns by name, in the order of the table.</summary>
    public static readonly OrderedDictionary<string, table_userFieldWrap> table_userFieldWraps = ByName(
    [
        DATA_VERSION_WRAP, USER_ID_WRAP, ROLE_TYPE_WRAP, GAME_EVENT_ID_WRAP, APP_ID_WRAP, USER_NAME_WRAP, HEAD_PIC_URL_WRAP,
        LAST_UPDATE_TIME_WRAP, SERVER_ID_WRAP, ALLIANCE_ID_WRAP, ALLIANCE_SHORT_NAME_WRAP, ALLIANCE_RANK_WRAP, CITY_LEVEL_WRAP,
        S_VIP_LEVEL_WRAP, VIP_LEVEL_WRAP, PAIDLEVEL_WRAP, USER_LANGUAGE_WRAP, LORD_LEVEL_WRAP, EXTRA_WRAP, DESTROYED_WRAP,
        CROSS_SERVER_ID_WRAP, ORIGINAL_SERVER_ID_WRAP, CURRENT_SERVER_ID_WRAP, REGISTER_SERVER_ID_WRAP, INSTANCE_SERVER_ID_WRAP,
        HEAD_BOX_IMAGE_URL_WRAP, HEAD_BOX_TYPE_WRAP, MESSAGE_BUBBLE_ID_WRAP, MOD_GMFLAG_WRAP, KINGDOM_OFFICIAL_ID_WRAP,
        ALLIANCE_OFFICIAL_ID_WRAP, ALLIANCE_FULL_NAME_WRAP, ALLIANCE_FLAG_ICON_URL_WRAP, PREVIOUS_SYNC_CHANNEL_TIME_WRAP,
        REGISTER_TIME_WRAP, GENDER_WRAP, COUNTRY_WRAP,
    ]);

    /// <summary>The comma-separated column names.</summary>
    public static readonly string INSERT_STR = string.Join(',', table_userFieldWraps.Keys);

    /// <summary>The comma-separated parameter names, in the order of <see cref="INSERT_STR"/>.</summary>
    public static readonly string INSERT_PARAM = "@" + string.Join(",@", table_userFieldWraps.Keys);

    public static readonly string CREATE_TABLE_HOLDER =
        $"CREATE TABLE IF NOT EXISTS {TABLE_NAME_HOLDER}"
        + $"({string.Join(',', table_userFieldWraps.Values.Select(column => column.ColumnName + " " + column.SqlType))})";

    public static readonly string CREATE_TABLE = string.Format(CREATE_TABLE_HOLDER, "");

    private static string? updateParam;

    public static string UPDATE_PARAM => updateParam ??= string.Join(',', table_userFieldWraps.Keys.Select(name => $"{name} = @{name}"));

    public static List<table_userFieldWrap> FieldWarps => [.. table_userFieldWraps.Values];

    /// <summary>Fills a statement's parameters from a record.</summary>
    public static void SetParam(SqliteParameterCollection parameters, UserInfo? userInfo)
    {
        parameters.Clear();
        UserInfoExtend.Handle2Db(userInfo);
        foreach (table_userFieldWrap column in table_userFieldWraps.Values)
        {
            parameters.Add(new SqliteParameter("@" + column.ColumnName, column.SetParam(userInfo) ?? DBNull.Value) { DbType = column.DbType });
        }
    }

    /// <summary>Returns the column list and the row values for a batch write. Null strings become empty strings.</summary>
    public static (string columns, List<object[]> rows) BuildBatchUpdateSql(IEnumerable<UserInfo?> userInfos)
    {
        var rows = new List<object[]>();
        foreach (UserInfo? userInfo in userInfos)
        {
            if (userInfo == null)
                continue;
            UserInfoExtend.Handle2Db(userInfo);
            object[] row = new object[table_userFieldWraps.Count];
            for (int i = 0; i < row.Length; i++)
                row[i] = table_userFieldWraps.GetAt(i).Value.SetParam(userInfo) ?? "";
            rows.Add(row);
        }

        return ("(" + INSERT_STR + ")", rows);
    }

    /// <summary>Creates a record from the reader's current row. Unknown columns and NULL values are skipped.</summary>
    public static UserInfo FromReader(SqliteDataReader? reader)
    {
        var userInfo = new UserInfo();
        if (reader == null)
            return userInfo;
        try
        {
            for (int i = 0; i < reader.FieldCount; i++)
            {
                if (table_userFieldWraps.TryGetValue(reader.GetName(i), out table_userFieldWrap? column) && !reader.IsDBNull(i))
                    column.SetValue(userInfo, reader, i);
            }

            UserInfoExtend.HandleFromDb(userInfo);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
        }

        return userInfo;
    }

    private static table_userFieldWrap IntColumn(string name, Func<UserInfo, int> get, Action<UserInfo, int> set) => new()
    {
        ColumnName = name,
        SqlType = "INTEGER",
        DbType = DbType.Int32,
        SetParam = user => user == null ? null : get(user),
        SetValue = (user, reader, i) => set(user, reader.GetInt32(i)),
    };

    private static table_userFieldWrap LongColumn(string name, Func<UserInfo, long> get, Action<UserInfo, long> set) => new()
    {
        ColumnName = name,
        SqlType = "BIGINT",
        DbType = DbType.Int64,
        SetParam = user => user == null ? null : get(user),
        SetValue = (user, reader, i) => set(user, reader.GetInt64(i)),
    };

    private static table_userFieldWrap TextColumn(string name, Func<UserInfo, string?> get, Action<UserInfo, string> set, string sqlType = "TEXT") => new()
    {
        ColumnName = name,
        SqlType = sqlType,
        DbType = DbType.String,
        SetParam = user => user == null ? null : get(user),
        SetValue = (user, reader, i) => set(user, reader.GetString(i)),
    };

    private static OrderedDictionary<string, table_userFieldWrap> ByName(table_userFieldWrap[] columns)
    {
        var byName = new OrderedDictionary<string, table_userFieldWrap>(columns.Length);
        foreach (table_userFieldWrap column in columns)
            byName.Add(column.ColumnName, column);
        return byName;
    }
}
