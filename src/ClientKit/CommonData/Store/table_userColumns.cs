using System.Data;
using System.Reflection;
using Microsoft.Data.Sqlite;
using Package.Runtime.CommonUtils;
using Plugins.ORVKCommonDataSDK;

namespace ORVKStageChatSDK.DB;

/// <summary>The columns of the user table and the mapping between rows and <see cref="UserInfo"/> records.</summary>
public sealed class table_userColumns : BaseColumns
{
    public const string TAG = nameof(table_userColumns);
    public const string TABLE_NAME = "table_user";
    public const string TABLE_NAME_HOLDER = "table_user{0}";

    /// <summary>All columns by name, in the order of the table: the fields of <see cref="UserInfo"/> that have a <see cref="ColumnAttribute"/>.</summary>
    public static readonly OrderedDictionary<string, table_userFieldWrap> table_userFieldWraps =
        new(typeof(UserInfo).GetFields().Where(field => field.IsDefined(typeof(ColumnAttribute))).Select(ColumnOf));

    public static readonly table_userFieldWrap DATA_VERSION_WRAP = table_userFieldWraps["dataVersion"];
    public static readonly table_userFieldWrap USER_ID_WRAP = table_userFieldWraps["userId"];
    public static readonly table_userFieldWrap ROLE_TYPE_WRAP = table_userFieldWraps["roleType"];
    public static readonly table_userFieldWrap GAME_EVENT_ID_WRAP = table_userFieldWraps["gameEventId"];
    public static readonly table_userFieldWrap APP_ID_WRAP = table_userFieldWraps["appId"];
    public static readonly table_userFieldWrap USER_NAME_WRAP = table_userFieldWraps["userName"];
    public static readonly table_userFieldWrap HEAD_PIC_URL_WRAP = table_userFieldWraps["headPicUrl"];
    public static readonly table_userFieldWrap LAST_UPDATE_TIME_WRAP = table_userFieldWraps["lastUpdateTime"];
    public static readonly table_userFieldWrap SERVER_ID_WRAP = table_userFieldWraps["serverId"];
    public static readonly table_userFieldWrap ALLIANCE_ID_WRAP = table_userFieldWraps["allianceId"];
    public static readonly table_userFieldWrap ALLIANCE_SHORT_NAME_WRAP = table_userFieldWraps["allianceShortName"];
    public static readonly table_userFieldWrap ALLIANCE_RANK_WRAP = table_userFieldWraps["allianceRank"];
    public static readonly table_userFieldWrap CITY_LEVEL_WRAP = table_userFieldWraps["cityLevel"];
    public static readonly table_userFieldWrap S_VIP_LEVEL_WRAP = table_userFieldWraps["sVipLevel"];
    public static readonly table_userFieldWrap VIP_LEVEL_WRAP = table_userFieldWraps["vipLevel"];
    public static readonly table_userFieldWrap PAIDLEVEL_WRAP = table_userFieldWraps["paidlevel"];
    public static readonly table_userFieldWrap USER_LANGUAGE_WRAP = table_userFieldWraps["userLanguage"];
    public static readonly table_userFieldWrap LORD_LEVEL_WRAP = table_userFieldWraps["lordLevel"];
    public static readonly table_userFieldWrap EXTRA_WRAP = table_userFieldWraps["extra"];
    public static readonly table_userFieldWrap DESTROYED_WRAP = table_userFieldWraps["destroyed"];
    public static readonly table_userFieldWrap CROSS_SERVER_ID_WRAP = table_userFieldWraps["crossServerId"];
    public static readonly table_userFieldWrap ORIGINAL_SERVER_ID_WRAP = table_userFieldWraps["originalServerId"];
    public static readonly table_userFieldWrap CURRENT_SERVER_ID_WRAP = table_userFieldWraps["currentServerId"];
    public static readonly table_userFieldWrap REGISTER_SERVER_ID_WRAP = table_userFieldWraps["registerServerId"];
    public static readonly table_userFieldWrap INSTANCE_SERVER_ID_WRAP = table_userFieldWraps["instanceServerId"];
    public static readonly table_userFieldWrap HEAD_BOX_IMAGE_URL_WRAP = table_userFieldWraps["headBoxImageUrl"];
    public static readonly table_userFieldWrap HEAD_BOX_TYPE_WRAP = table_userFieldWraps["headBoxType"];
    public static readonly table_userFieldWrap MESSAGE_BUBBLE_ID_WRAP = table_userFieldWraps["messageBubbleId"];
    public static readonly table_userFieldWrap MOD_GMFLAG_WRAP = table_userFieldWraps["modGMFlag"];
    public static readonly table_userFieldWrap KINGDOM_OFFICIAL_ID_WRAP = table_userFieldWraps["kingdomOfficialId"];
    public static readonly table_userFieldWrap ALLIANCE_OFFICIAL_ID_WRAP = table_userFieldWraps["allianceOfficialId"];
    public static readonly table_userFieldWrap ALLIANCE_FULL_NAME_WRAP = table_userFieldWraps["allianceFullName"];
    public static readonly table_userFieldWrap ALLIANCE_FLAG_ICON_URL_WRAP = table_userFieldWraps["allianceFlagIconUrl"];
    public static readonly table_userFieldWrap PREVIOUS_SYNC_CHANNEL_TIME_WRAP = table_userFieldWraps["previousSyncChannelTime"];
    public static readonly table_userFieldWrap REGISTER_TIME_WRAP = table_userFieldWraps["registerTime"];
    public static readonly table_userFieldWrap GENDER_WRAP = table_userFieldWraps["gender"];
    public static readonly table_userFieldWrap COUNTRY_WRAP = table_userFieldWraps["country"];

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

    private static KeyValuePair<string, table_userFieldWrap> ColumnOf(FieldInfo field)
    {
        string name = field.GetCustomAttribute<ColumnAttribute>()!.Name;
        var (sqlType, dbType) = field.FieldType == typeof(string) ? ("TEXT", DbType.String)
            : field.FieldType == typeof(long) ? ("BIGINT", DbType.Int64) : ("INTEGER", DbType.Int32);
        return new(name, new()
        {
            ColumnName = name,
            SqlType = field.IsDefined(typeof(PrimaryKeyAttribute)) ? sqlType + " PRIMARY KEY" : sqlType,
            DbType = dbType,
            SetParam = user => user == null ? null : field.GetValue(user),
            SetValue = (user, reader, i) => field.SetValue(user, dbType switch
            {
                DbType.String => reader.GetString(i),
                DbType.Int64 => reader.GetInt64(i),
                _ => (object)reader.GetInt32(i),
            }),
        });
    }
}
