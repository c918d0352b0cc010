using System.Data;
using System.Globalization;
using Engine.Application;
using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

/// <summary>One mail. Times are milliseconds since 1970 UTC.</summary>
public class ORVKMailData
{
    public string mailId = "";
    public int mailType;
    public long fromRoleId;
    public long toRoleId;
    public long[]? toRoleIdList = [];
    public string title = "";

    /// <summary>From the service, Base64 of gzip while <see cref="isServerGzip"/> holds: unpack it with <see cref="GzipUtils.unGzip"/>.</summary>
    public string content = "";

    /// <summary>The id under which the content can be fetched separately.</summary>
    public string contentId = "";
    public long updateTime;
    public string[]? flags = [];
    public string userdata = "";
    public string reward = "";
    public bool rewardTaken;
    public bool readStatus;
    public long createTime;
    public bool isLock;
    public bool isDel;
    public long lifetime;
    public string version = "";
    public string allianceId = "";

    /// <summary>The rank among mails pinned to the top; 0 for an ordinary mail.</summary>
    public byte order;
    public ORVKStatisticsData? statisticData;
    public string subTitle = "";
    public bool mIsSendBoxMail;

    /// <summary>The <see cref="ORVKMailFlag"/> bits. Setting them also sets <see cref="mIsSendBoxMail"/>.</summary>
    public byte sf
    {
        get;
        set
        {
            field = value;
            mIsSendBoxMail = isSendBoxMail(value);
        }
    }

    public static bool isSendBoxMail(byte mailSf) => (mailSf & ORVKMailFlag.ORVKMailFlag_SendBoxMail) != 0;

    public bool isSendBoxMail() => isSendBoxMail(sf);

    public bool isServerGzip() => (sf & ORVKMailFlag.ORVKMailFlag_ServerGzip) != 0;

    public void CheckNullValue() => subTitle ??= "";

    /// <summary>Replaces a command's parameters with this mail's columns. The content is always stored packed; null texts are stored as "".</summary>
    public void SetParam(SqliteParameterCollection sqlParams, bool isExculdeContent)
    {
        flags ??= [];
        sqlParams.Clear();
        Text(MAIL_COLUMN_MAIL_ID, mailId);
        Number(MAIL_COLUMN_FROM_ROLE_ID, fromRoleId);
        Number(MAIL_COLUMN_TO_ROLE_ID, toRoleId);
        Record(MAIL_COLUMN_TO_ROLE_ID_LIST, toRoleIdList);
        Text(MAIL_COLUMN_TITLE, title);
        if (!isExculdeContent)
            Text(MAIL_COLUMN_CONTENT, isServerGzip() ? content : GzipUtils.gzip(content));
        Text(MAIL_COLUMN_CONTENT_ID, contentId);
        Number(MAIL_COLUMN_UPDATE_TIME, updateTime);
        Record(MAIL_COLUMN_FLAGS, flags);
        Text(MAIL_COLUMN_REWARDS, reward);
        Flag(MAIL_COLUMN_READ_STATUS, readStatus);
        Number(MAIL_COLUMN_CREATE_TIME, createTime);
        Flag(MAIL_COLUMN_IS_LOCK, isLock);
        Flag(MAIL_COLUMN_IS_DEL, isDel);
        Number(MAIL_COLUMN_MAIL_TYPE, mailType);
        Flag(MAIL_COLUMN_REWARD_STATUS, rewardTaken);
        Text(MAIL_COLUMN_USERDATA, userdata);
        Text(MAIL_COLUMN_VERSION, version);
        Number(MAIL_COLUMN_SF, sf);
        Number(MAIL_COLUMN_ORDER, order);
        Record(MAIL_COLUMN_STATISTICS_DATA, statisticData);
        Text(MAIL_COLUMN_ALLIANCE_ID, allianceId);
        Number(MAIL_COLUMN_LIFE_TIME, lifetime);
        Text(MAIL_COLUMN_SUB_TITLE, subTitle);

        void Text(string column, string? value) => sqlParams.AddWithValue(column, value ?? "");
        void Number(string column, object value) => sqlParams.AddWithValue(column, value);
        void Flag(string column, bool value) => Number(column, value ? 1 : 0);
        void Record(string column, object? value) => Text(column, value == null ? "" : MailJson.Write(value));
    }

    /// <summary>
    /// Reads the current row of a query over the Mail table; logs and returns null for a row that can't be read.
    /// The content comes back unpacked while <see cref="sf"/> keeps its gzip bit, so don't store that content again.
    /// </summary>
    public static ORVKMailData? fromReader(IDataRecord reader)
    {
        try
        {
            return new ORVKMailData
            {
                mailId = Text(MAIL_COLUMN_MAIL_ID),
                fromRoleId = Number(MAIL_COLUMN_FROM_ROLE_ID),
                toRoleId = Number(MAIL_COLUMN_TO_ROLE_ID),
                toRoleIdList = Record<long[]>(MAIL_COLUMN_TO_ROLE_ID_LIST),
                title = Text(MAIL_COLUMN_TITLE),
                content = GzipUtils.unGzip(Text(MAIL_COLUMN_CONTENT)),
                contentId = Text(MAIL_COLUMN_CONTENT_ID),
                updateTime = Number(MAIL_COLUMN_UPDATE_TIME),
                flags = Record<string[]>(MAIL_COLUMN_FLAGS),
                reward = Text(MAIL_COLUMN_REWARDS),
                readStatus = Number(MAIL_COLUMN_READ_STATUS) == 1,
                createTime = Number(MAIL_COLUMN_CREATE_TIME),
                isLock = Number(MAIL_COLUMN_IS_LOCK) == 1,
                isDel = Number(MAIL_COLUMN_IS_DEL) == 1,
                mailType = checked((int)Number(MAIL_COLUMN_MAIL_TYPE)),
                rewardTaken = Number(MAIL_COLUMN_REWARD_STATUS) == 1,
                userdata = Text(MAIL_COLUMN_USERDATA),
                version = Text(MAIL_COLUMN_VERSION),
                sf = checked((byte)Number(MAIL_COLUMN_SF)),
                order = checked((byte)Number(MAIL_COLUMN_ORDER)),
                statisticData = Record<ORVKStatisticsData>(MAIL_COLUMN_STATISTICS_DATA),
                allianceId = Text(MAIL_COLUMN_ALLIANCE_ID),
                lifetime = Number(MAIL_COLUMN_LIFE_TIME),
                subTitle = Text(MAIL_COLUMN_SUB_TITLE),
            };
        }
        catch (Exception e)
        {
            ORVKMailSDKLog.LogError($"{nameof(ORVKMailData)} fromJson err:{e}");
            return null;
        }

        // A column added by a migration can be NULL in older rows.
        string Text(string column) => Convert.ToString(reader[column], CultureInfo.InvariantCulture) ?? "";
        long Number(string column) => reader[column] is var value and not DBNull ? Convert.ToInt64(value, CultureInfo.InvariantCulture) : 0;
        T? Record<T>(string column) => Json.Read<T>(Text(column), JsonStyle.Members);
    }
}
