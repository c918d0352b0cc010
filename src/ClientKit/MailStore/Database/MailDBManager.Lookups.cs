using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailDBManager
{
    private const string NotDeleted = $"{MAIL_COLUMN_IS_DEL} = 0";
    private const string NewestFirst = $"order by {MAIL_COLUMN_CREATE_TIME} desc";
    private const string SelectIds = $"select {MAIL_COLUMN_MAIL_ID} from {MAIL_TABLE}";
    private const string AllIdsLabel = "getAllMailIdList err:";
    private const string StatusLabel = "getmailReadStatus err:";

    /// <summary>The update time of every mail that is not deleted, and their greatest creation time (0 without mails).</summary>
    public Dictionary<string, long> getAllMailIdAndUpdateTime(out long maxCreateTime)
    {
        var updateTimes = new Dictionary<string, long>();
        maxCreateTime = ReadValue(AllIdsLabel, 0L, command =>
        {
            long newest = long.MinValue;
            const string sql = $"select {MAIL_COLUMN_MAIL_ID},{MAIL_COLUMN_CREATE_TIME},{MAIL_COLUMN_UPDATE_TIME} from {MAIL_TABLE} where {NotDeleted}";
            foreach (SqliteDataReader row in command.Rows(sql))
            {
                updateTimes.Add(row.GetString(0), row.GetInt64(2));
                newest = Math.Max(newest, row.GetInt64(1));
            }

            return updateTimes.Count > 0 ? newest : 0;
        });
        return updateTimes;
    }

    /// <summary>The newest mail's creation time, read from the index alone: cheap enough for the main thread.</summary>
    public long GetMaxCreateTime() => ReadValue(AllIdsLabel, 0L,
        command => command.First($"select {MAIL_COLUMN_CREATE_TIME} from {MAIL_TABLE} where {NotDeleted} {NewestFirst} limit 1", 0L));

    /// <summary>The ids of the unread mails, or with false those of the read ones; newest first.</summary>
    public List<string> getAllUnreadMailIdList(bool isUnread) => ReadIds("getAllUnreadMailIdList err:", AndUnread(isUnread), mailTypes: null);

    public List<string> getUnreadMailIdListByTypes(int[]? mailTypes, bool isUnread) =>
        mailTypes is { Length: > 0 } ? ReadIds("getUnreadMailIdListByTypes err:", AndUnread(isUnread), mailTypes) : [];

    public List<string> GetAllMailIdList(bool excludeUnread, bool excludeLocked, bool excludeReward) =>
        ReadIds(AllIdsLabel, AndExcluding(excludeUnread, excludeLocked, excludeReward), mailTypes: null);

    public List<string> GetMailIdListByTypes(int[]? mailTypes, bool excludeUnread, bool excludeLocked, bool excludeReward) =>
        mailTypes is { Length: > 0 } ? ReadIds("getMailIdListByTypes err:", AndExcluding(excludeUnread, excludeLocked, excludeReward), mailTypes) : [];

    /// <summary>Those of the ids that are stored and that none of the set flags excludes.</summary>
    public List<string> GetUnLockMailIds(string[]? mailIds, bool excludeUnread, bool excludeLocked, bool excludeReward)
    {
        if (mailIds is not { Length: > 0 })
            return [];
        string conditions = AndExcluding(excludeUnread, excludeLocked, excludeReward);
        return ReadList(InfoLabel, command => mailIds.Chunk(rangeSize)
            .SelectMany(ids => command.Rows($"{SelectIds} where {MAIL_COLUMN_MAIL_ID} in {command.BindAll(ids)}{conditions}"))
            .Select(row => row.GetString(0)), Transaction.Read);
    }

    /// <summary>The distinct types, of deleted mails too; with <paramref name="bSelfMail"/> only of mails addressed to the role.</summary>
    public List<int> getMailTypeList(bool bSelfMail) => ReadList("getMailTypeList err:", command =>
    {
        string condition = bSelfMail ? $" where {MAIL_COLUMN_TO_ROLE_ID} = {command.Bind(roleId)}" : "";
        return command.Rows($"select distinct {MAIL_COLUMN_MAIL_TYPE} as mailtype from {MAIL_TABLE}{condition}").Select(row => row.GetInt32(0));
    });

    /// <summary>Every mail that is not deleted, newest first, with only the contents that came inline.</summary>
    public List<ORVKMailData> getMailList() =>
        ReadList("getMailList err:", command => ReadableMails(command.Rows($"select * from {MAIL_TABLE} where {NotDeleted} {NewestFirst}")));

    /// <summary>True for an unknown id too, so that nothing is sent to mark it read.</summary>
    public bool getMailReadStatus(string mailId) => ReadColumn(StatusLabel, MAIL_COLUMN_READ_STATUS, mailId, READ_STATUS_READ) == READ_STATUS_READ;

    /// <summary>1 locked, 0 unlocked, -1 unknown.</summary>
    public int getMailLockStatus(string mailId) => ReadColumn(StatusLabel, MAIL_COLUMN_IS_LOCK, mailId, -1);

    public string getMailContentId(string mailId) => ReadColumn("getMailContentId err:", MAIL_COLUMN_CONTENT_ID, mailId, "");

    public bool isMailExistInDB(string mailId, out long updateTime)
    {
        long? stored = ReadColumn<long?>("isMailExistInDB err:", MAIL_COLUMN_UPDATE_TIME, mailId, missing: null);
        updateTime = stored ?? 0;
        return stored != null;
    }

    /// <summary>Runs on the command that the caller already holds.</summary>
    public static bool isContentExistInDB(string? mailId, SqliteCommand cmd)
    {
        if (string.IsNullOrEmpty(mailId))
            return false;
        try
        {
            return cmd.Rows($"select 1 from {MAIL_CONTENT_TABLE} where {MAIL_COLUMN_MAIL_ID} = {cmd.Bind(mailId)}").Any();
        }
        catch (Exception e)
        {
            StoreLog.Error($"{TAG}isContentExistInDB err:{e}");
            return false;
        }
    }

    public long getLastUpdateTime() => ReadValue("getLastUpdateTime err:", 0L,
        command => command.First($"select {MAIL_COLUMN_UPDATE_TIME} from {MAIL_TABLE} order by {MAIL_COLUMN_UPDATE_TIME} desc limit 1", 0L));

    private static string AndUnread(bool isUnread) => $" and {MAIL_COLUMN_READ_STATUS} = {(isUnread ? READ_STATUS_UNREAD : READ_STATUS_READ)}";

    private static string AndExcluding(bool unread, bool locked, bool rewardWaiting) =>
        (unread ? AndUnread(isUnread: false) : "")
        + (locked ? $" and {MAIL_COLUMN_IS_LOCK} = {MAIL_UNLOCKED}" : "")
        + (rewardWaiting
            ? $" and ({MAIL_COLUMN_REWARD_STATUS} != {REWARD_STATUS_NOT_RECEIVED} or {MAIL_COLUMN_REWARDS} is null or {MAIL_COLUMN_REWARDS} = '')"
            : "");

    private List<string> ReadIds(string label, string conditions, int[]? mailTypes) => ReadList(label, command =>
    {
        string ofTypes = mailTypes == null ? "" : $" and {MAIL_COLUMN_MAIL_TYPE} in {command.BindAll(mailTypes)}";
        return command.Rows($"{SelectIds} where {NotDeleted}{conditions}{ofTypes} {NewestFirst}").Select(row => row.GetString(0));
    });

    private T ReadColumn<T>(string label, string column, string mailId, T missing) => ReadValue(label, missing,
        command => command.First($"select {column} from {MAIL_TABLE} where {MAIL_COLUMN_MAIL_ID} = {command.Bind(mailId)}", missing));
}
