using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailDBManager
{
    private const string InfoLabel = "getMailInfoById err:";
    private const string AfterTimeLabel = "getMailListAfterTime err:";
    private const string JoinedContent = "bigContent";
    private const string JoinedMailId = $"{MAIL_TABLE}.{MAIL_COLUMN_MAIL_ID}";

    // A left join: a mail whose content is inline or in a file has no MailContent row.
    private const string SelectJoined = $"select {MAIL_TABLE}.*,{MAIL_CONTENT_TABLE}.{MAIL_COLUMN_CONTENT} as {JoinedContent} "
        + $"from {MAIL_TABLE} left join {MAIL_CONTENT_TABLE} on {JoinedMailId} = {MAIL_CONTENT_TABLE}.{MAIL_COLUMN_MAIL_ID}";

    /// <summary>The stored mails of these ids with their stored contents, in no particular order.</summary>
    public List<ORVKMailData> getMailInfosById(List<string> mailIdList)
    {
        List<ORVKMailData> mails = ReadList(InfoLabel, command => mailIdList.Chunk(rangeSize)
            .SelectMany(ids => command.Rows($"{SelectJoined} where {JoinedMailId} in {command.BindAll(ids)}"))
            .Select(row => ReadJoinedMail(row, InfoLabel))
            .OfType<ORVKMailData>(), Transaction.Read);
        FillFromFiles(mails, InfoLabel);
        return mails;
    }

    /// <summary>The mail with its stored content; null when it is not stored or its row cannot be read.</summary>
    public ORVKMailData? getMailInfoById(string mailId)
    {
        ORVKMailData? mail = ReadValue(InfoLabel, fallback: null, command =>
            command.Rows($"{SelectJoined} where {JoinedMailId} = {command.Bind(mailId)}").Select(row => ReadJoinedMail(row, InfoLabel)).FirstOrDefault());
        if (mail != null)
            FillFromFiles([mail], InfoLabel);
        return mail;
    }

    /// <summary>The content from the mail's file or its MailContent row; "" when neither holds one.</summary>
    public string getMailContent(string mailId)
    {
        const string label = "getMailContent err:";
        string content = ReadContentFile(mailId, label);
        if (content != "")
            return content;
        content = ReadValue(label, "", command =>
            command.First($"select {MAIL_COLUMN_CONTENT} from {MAIL_CONTENT_TABLE} where {MAIL_COLUMN_MAIL_ID} = {command.Bind(mailId)}", ""));
        // A writer may have saved the file in the meantime.
        return content == "" ? ReadContentFile(mailId, label) : Unzip(content, label);
    }

    public List<ORVKMailData> getMailListAfterTime(int[] mailTypes, long afterTime, int count, string[]? exclusiveMails) =>
        ReadTimeRange(AfterTimeLabel, ">", afterTime, count, exclusiveMails, rows => OfTypes(rows, mailTypes));

    public List<ORVKMailData> getMailListAfterTime(int[] mailTypes, long afterTime, string[]? exclusiveMails) =>
        getMailListAfterTime(mailTypes, afterTime, int.MaxValue, exclusiveMails);

    /// <summary>The newest mails of any type that were created after a time; at least one is allowed whatever the count.</summary>
    public List<ORVKMailData> getMailListAfterTime(long afterTime, int count) =>
        ReadTimeRange(AfterTimeLabel, ">", afterTime, count, exclusiveMails: null, rows => rows);

    public List<ORVKMailData> getMailListBeforeTime(int[] mailTypes, long beforeTime, int count, string[]? exclusiveMails) =>
        ReadTimeRange("getMailListBeforeTime err:", "<", beforeTime, count, exclusiveMails, rows => OfTypes(rows, mailTypes));

    public List<ORVKMailData> getMailListBeforeTime(int[] mailTypes, long beforeTime, string[]? exclusiveMails) =>
        getMailListBeforeTime(mailTypes, beforeTime, int.MaxValue, exclusiveMails);

    /// <summary>Column values by mail id. Appends "MailId" to <paramref name="ordinalNames"/>, which must hold column constants only.</summary>
    public Dictionary<string, Dictionary<string, object>> getMailFiledValues(List<string>? mailIdList, List<string>? ordinalNames) =>
        mailIdList is { Count: > 0 } && ordinalNames is { Count: > 0 }
            ? ReadFields(ordinalNames, command => mailIdList.Chunk(rangeSize).Select(ids => $"{MAIL_COLUMN_MAIL_ID} in {command.BindAll(ids)}"))
            : [];

    /// <summary>Column values of the rows that meet a condition. <paramref name="theWhere"/> is SQL: never build it from outside input.</summary>
    public Dictionary<string, Dictionary<string, object>> getMailFiledValuesByWhere(List<string>? ordinalNames, string? theWhere) =>
        ordinalNames is { Count: > 0 } && !string.IsNullOrEmpty(theWhere) ? ReadFields(ordinalNames, _ => [theWhere]) : [];

    /// <summary>Counts the mails whose reward is still waiting, or with <paramref name="isUnReward"/> false has been taken.</summary>
    public int getUnRewardMailCount(int[]? mailTypes, bool isUnReward, string[]? exclusiveMails)
    {
        if (mailTypes is not { Length: > 0 })
            return 0;
        // The writers store 1 for a taken reward.
        int[] states = isUnReward ? [REWARD_STATUS_NOT_RECEIVED] : [REWARD_STATUS_RECEIVING, REWARD_STATUS_RECEIVED];
        return ReadValue("getUnRewardMailCount err:", 0, command => command.First(
            $"select count(*) from {MAIL_TABLE} where {NotDeleted} and {MAIL_COLUMN_REWARDS} != ''"
            + $" and {MAIL_COLUMN_REWARD_STATUS} in {command.BindAll(states)}"
            + $" and {MAIL_COLUMN_MAIL_TYPE} in {command.BindAll(mailTypes)}{command.AndNotIn(MAIL_COLUMN_MAIL_ID, exclusiveMails)}", 0));
    }

    /// <summary>Adds the unread mails to the counts. Send-box mails count under the send box's pseudo type.</summary>
    public void getUnreadMails(ORVKMailUnreadInfo mailUnreadInfo, string[]? exclusiveMails, int[]? exclusiveTypes) =>
        Run("getUnreadMails err:", Transaction.None, command =>
        {
            string sql = $"select {MAIL_COLUMN_MAIL_TYPE},{MAIL_COLUMN_SF} from {MAIL_TABLE} where {NotDeleted}{AndUnread(isUnread: true)}"
                + $"{command.AndNotIn(MAIL_COLUMN_MAIL_ID, exclusiveMails)}{command.AndNotIn(MAIL_COLUMN_MAIL_TYPE, exclusiveTypes)} {NewestFirst}";
            Dictionary<int, int> counts = mailUnreadInfo.mailTypeMap ??= [];
            foreach (SqliteDataReader row in command.Rows(sql))
            {
                int type = HasSendBoxBit(row, 1) ? ORVKStageMailSDK.mSendBoxMailType : row.GetInt32(0);
                mailUnreadInfo.unreadCount++;
                counts[type] = counts.GetValueOrDefault(type) + 1;
            }
        });

    private static bool HasSendBoxBit(SqliteDataReader row, int flagsOrdinal) =>
        !row.IsDBNull(flagsOrdinal) && ORVKMailData.isSendBoxMail((byte)row.GetInt64(flagsOrdinal));

    /// <summary>Leaves out the rows that cannot be read; <see cref="ORVKMailData.fromReader"/> logs them.</summary>
    private static IEnumerable<ORVKMailData> ReadableMails(IEnumerable<SqliteDataReader> rows) => rows.Select(ORVKMailData.fromReader).OfType<ORVKMailData>();

    private static ORVKMailData? ReadJoinedMail(SqliteDataReader row, string label)
    {
        ORVKMailData? mail = ORVKMailData.fromReader(row);
        if (mail != null && string.IsNullOrEmpty(mail.content) && row[JoinedContent] is string stored)
            mail.content = Unzip(stored, label);
        return mail;
    }

    /// <summary>A text that does not unzip is logged and stays as stored.</summary>
    private static string Unzip(string stored, string label)
    {
        try
        {
            return GzipUtils.unGzip(stored);
        }
        catch (Exception e) when (e is FormatException or InvalidDataException)
        {
            StoreLog.Error(TAG + label + e);
            return stored;
        }
    }

    /// <summary>Called after the commit, so that no file is read while a transaction is open.</summary>
    private void FillFromFiles(IEnumerable<ORVKMailData> mails, string label)
    {
        foreach (ORVKMailData mail in mails.Where(mail => string.IsNullOrEmpty(mail.content)))
            mail.content = ReadContentFile(mail.mailId, label);
    }

    private string ReadContentFile(string mailId, string label)
    {
        string content = "";
        StoreLog.Catch(TAG + label, () => content = contentFiles.Read(mailId));
        return content;
    }

    private List<ORVKMailData> ReadTimeRange(
        string label, string comparison, long time, int count, string[]? exclusiveMails,
        Func<IEnumerable<SqliteDataReader>, IEnumerable<SqliteDataReader>> filter)
    {
        return ReadList(label, command =>
        {
            string sql = $"select * from {MAIL_TABLE} where {NotDeleted} and {MAIL_COLUMN_CREATE_TIME} {comparison} {command.Bind(time)}"
                + $"{command.AndNotIn(MAIL_COLUMN_MAIL_ID, exclusiveMails)} {NewestFirst}";
            return ReadableMails(filter(command.Rows(sql))).Take(Math.Max(count, 1));
        });
    }

    /// <summary>Throws for missing types and for a type that is listed twice.</summary>
    private static IEnumerable<SqliteDataReader> OfTypes(IEnumerable<SqliteDataReader> rows, int[] mailTypes)
    {
        HashSet<long> wanted = [.. mailTypes.Select(type => (long)type)];
        if (wanted.Count < mailTypes.Length)
            throw new ArgumentException("A mail type is listed twice.", nameof(mailTypes));
        return rows.Where(row => row[MAIL_COLUMN_MAIL_TYPE] is long type && wanted.Contains(type));
    }

    /// <summary>Runs one statement for each of the conditions, which are built one at a time.</summary>
    private Dictionary<string, Dictionary<string, object>> ReadFields(List<string> columns, Func<SqliteCommand, IEnumerable<string>> conditions)
    {
        var mails = new Dictionary<string, Dictionary<string, object>>();
        Run("getMailFiledValues err:", Transaction.Read, command =>
        {
            if (!columns.Contains(MAIL_COLUMN_MAIL_ID))
                columns.Add(MAIL_COLUMN_MAIL_ID);
            string select = $"select {string.Join(',', columns)} from {MAIL_TABLE} where ";
            foreach (SqliteDataReader row in conditions(command).SelectMany(condition => command.Rows(select + condition)))
            {
                var values = new Dictionary<string, object>();
                for (int i = 0; i < columns.Count; i++)
                    values[columns[i]] = DeclaredValue(row, i);
                mails.Add((string)values[MAIL_COLUMN_MAIL_ID], values);
            }
        });
        return mails;
    }

    /// <summary>SQLite returns every whole number as a long; callers cast to the column's declared type.</summary>
    private static object DeclaredValue(SqliteDataReader row, int ordinal) => (row.GetValue(ordinal), row.GetDataTypeName(ordinal)) switch
    {
        (long number, "INT4") => (int)number,
        (long number, "TINYINT") => (byte)number,
        (var value, _) => value,
    };
}
