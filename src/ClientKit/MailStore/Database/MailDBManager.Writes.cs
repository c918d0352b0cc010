using System.Text;
using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

// A content is stored in the Mail row (it came inline, without a content id), in a MailContent row, or in a file (1 MiB or more).
internal sealed partial class MailDBManager
{
    private const string ContentLabel = "insertMailContent err:";
    private const string ContentFileLabel = TAG + "insertMailContent--mailIdToContentForFile err:";

    private static readonly string insertMailSql =
        $"insert into {MAIL_TABLE}({MAIL_INSERT_STR_EXCLUDE_CONTENT},{MAIL_COLUMN_CONTENT}) "
        + $"values ({MAIL_INSERT_PARM_STR_EXCLUDE_CONTENT},@{MAIL_COLUMN_CONTENT})";

    /// <summary>Stores each mail unless its stored row is as new or newer, or the player has deleted it. All or nothing.</summary>
    public void insertMails(List<ORVKMailData>? mailInfoList)
    {
        if (mailInfoList is not { Count: > 0 })
            return;
        Run("insertMails err:", Transaction.Write, command =>
        {
            foreach (ORVKMailData mail in mailInfoList.Where(mail => !IsDeleted(mail.mailId)))
                StoreMail(command, mail);
        });
    }

    /// <summary>Stores the contents that the mails carry, unless the mail was deleted or got another content since the request.</summary>
    public void insertMailContents(List<ORVKMailData>? theMails)
    {
        if (theMails is { Count: > 0 })
            Run(ContentLabel, Transaction.Write, command => theMails.ForEach(mail => StoreContent(command, mail)));
    }

    public void insertMailContent(ORVKMailData? theMail)
    {
        if (theMail != null)
            insertMailContents([theMail]);
    }

    /// <summary>Removes the rows of the mails, then their content files. With <paramref name="forGood"/> they can't be stored again.</summary>
    public void deleteMails(List<string>? mailIdList, bool forGood = false)
    {
        const string label = "deleteMails err:";
        if (mailIdList is not { Count: > 0 })
            return;
        if (forGood)
            mailIdList.ForEach(mailId => deletedIds.TryAdd(mailId, true));
        bool deleted = Run(label, Transaction.Write, command =>
        {
            foreach (string[] ids in mailIdList.Chunk(rangeSize))
            {
                command.Execute($"delete from {MAIL_TABLE} where {MAIL_COLUMN_MAIL_ID} in {command.BindAll(ids)}");
                command.Execute($"delete from {MAIL_CONTENT_TABLE} where {MAIL_COLUMN_MAIL_ID} in {command.BindAll(ids)}");
            }
        });
        if (deleted)
            mailIdList.ForEach(mailId => StoreLog.Catch(TAG + label, () => contentFiles.Delete(mailId)));
    }

    public void readMails(List<string>? mailIdList) => SetColumn("readMails err:", MAIL_COLUMN_READ_STATUS, READ_STATUS_READ, mailIdList);

    public void lockMails(List<string>? mailIdList) => SetColumn("lockMails err:", MAIL_COLUMN_IS_LOCK, MAIL_LOCKED, mailIdList);

    public void unLockMails(List<string>? mailIdList) => SetColumn("unLockMails err:", MAIL_COLUMN_IS_LOCK, MAIL_UNLOCKED, mailIdList);

    /// <summary>Writes (column, value) pairs per mail id. The column names become SQL: pass constants of <see cref="MailDBDefinition"/> only.</summary>
    public void UpdateMailFiledValues(Dictionary<string, List<KeyValuePair<string, object>>>? mailFiledInfo)
    {
        if (mailFiledInfo is not { Count: > 0 })
            return;
        Run("UpdateMailFiledValues err:", Transaction.Write, command =>
        {
            foreach ((string mailId, List<KeyValuePair<string, object>> fields) in mailFiledInfo)
                UpdateRow(command, MAIL_TABLE, mailId, string.Join(',', fields.Select(field => $"{field.Key}={command.Bind(field.Value)}")));
        });
    }

    public void updateStatisticdata(ORVKMailData? mail)
    {
        if (string.IsNullOrEmpty(mail?.mailId) || mail.statisticData == null)
            return;
        Run("updateStatisticdata err:", Transaction.None, command =>
            UpdateRow(command, MAIL_TABLE, mail.mailId, $"{MAIL_COLUMN_STATISTICS_DATA}={command.Bind(MailJson.Write(mail.statisticData))}"));
    }

    /// <summary>Rewrites the mail's row, except for its content, whatever the stored update time.</summary>
    public void updateMail(ORVKMailData? mailInfo)
    {
        if (mailInfo == null)
            return;
        Run("updateMail err:", Transaction.None, command =>
        {
            mailInfo.SetParam(command.Parameters, isExculdeContent: true);
            UpdateRow(command, MAIL_TABLE, mailInfo.mailId, MAIL_UPDATE_STR_EXCLUDE_CONTENT);
        });
    }

    /// <summary>Compresses the content, whatever the mail's flags say, and writes it into the Mail row.</summary>
    public void updateMailContent(ORVKMailData? mailInfo)
    {
        if (mailInfo == null)
            return;
        Run("updateMailContent err:", Transaction.None, command =>
            UpdateRow(command, MAIL_TABLE, mailInfo.mailId, $"{MAIL_COLUMN_CONTENT}={command.Bind(GzipUtils.gzip(mailInfo.content))}"));
    }

    // MailId has no unique index: this lookup, inside the write transaction, is what keeps one row per mail.
    private void StoreMail(SqliteCommand command, ORVKMailData mail)
    {
        mail.CheckNullValue();
        (long UpdateTime, string? ContentId) stored = command
            .Rows($"select {MAIL_COLUMN_UPDATE_TIME},{MAIL_COLUMN_CONTENT_ID} from {MAIL_TABLE} where {MAIL_COLUMN_MAIL_ID} = {command.Bind(mail.mailId)}")
            .Select(row => (row.GetInt64(0), row.GetString(1)))
            .FirstOrDefault();
        bool isNew = stored.ContentId == null;
        if (!isNew && stored.UpdateTime >= mail.updateTime)
        {
            StoreLog.Info($"insertMails : mailid  ={mail.mailId},updateTime-{stored.UpdateTime} >= mailInfo{mail.updateTime},continue insert");
            return;
        }

        bool isInline = !string.IsNullOrEmpty(mail.content) && string.IsNullOrEmpty(mail.contentId);
        bool needsContentRow = !isInline && stored.ContentId != (mail.contentId ?? "");
        mail.SetParam(command.Parameters, isExculdeContent: !isInline);
        if (needsContentRow)
            command.Parameters.AddWithValue(MAIL_COLUMN_CONTENT, "");

        if (isNew)
            command.Execute(insertMailSql);
        else if (isInline || needsContentRow)
            UpdateRow(command, MAIL_TABLE, mail.mailId, $"{MAIL_UPDATE_STR_EXCLUDE_CONTENT},{MAIL_CONTENT_UPDATE_STR}");
        else
            UpdateRow(command, MAIL_TABLE, mail.mailId, MAIL_UPDATE_STR_EXCLUDE_CONTENT);

        if (!needsContentRow)
            return;
        WriteContentRow(command, mail);
        // Before the commit: a rollback only costs a download, but a file that outlived the commit would show the old text for ever.
        // A new mail can have one too, as clearDB leaves the files.
        contentFiles.Delete(mail.mailId);
    }

    private void StoreContent(SqliteCommand command, ORVKMailData mail)
    {
        if (string.IsNullOrEmpty(mail.content) || string.IsNullOrEmpty(mail.mailId))
            return;
        string sql = $"select {MAIL_COLUMN_CONTENT_ID} from {MAIL_TABLE} where {MAIL_COLUMN_MAIL_ID} = ";
        if (!string.IsNullOrEmpty(mail.contentId) && command.First(sql + command.Bind(mail.mailId), "") != mail.contentId)
            return;
        if (BelongsInFile(mail))
        {
            try
            {
                contentFiles.Save(mail.mailId, mail.content);
                return;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                // Store the content in the database instead.
                StoreLog.Error(ContentFileLabel + e);
            }
        }

        WriteContentRow(command, mail);
    }

    private static void WriteContentRow(SqliteCommand command, ORVKMailData mail)
    {
        bool exists = isContentExistInDB(mail.mailId, command);
        command.Parameters.AddWithValue(MAIL_COLUMN_CONTENT, mail.isServerGzip() ? mail.content ?? "" : GzipUtils.gzip(mail.content));
        if (exists)
        {
            UpdateRow(command, MAIL_CONTENT_TABLE, mail.mailId, MAIL_CONTENT_UPDATE_STR);
            return;
        }

        command.Parameters.AddWithValue(MAIL_COLUMN_MAIL_ID, mail.mailId ?? "");
        command.Execute($"insert into {MAIL_CONTENT_TABLE}({MAIL_CONTENT_INSERT_STR}) values({MAIL_CONTENT_INSERT_PARM_STR})");
    }

    private static bool BelongsInFile(ORVKMailData mail) => ConfigManager.CheckMailContentToFile(Encoding.UTF8.GetByteCount(mail.content ?? ""));

    private static void UpdateRow(SqliteCommand command, string table, string? mailId, string assignments) =>
        command.Execute($"update {table} set {assignments} where {MAIL_COLUMN_MAIL_ID} = {command.Bind(mailId)}");

    private void SetColumn(string label, string column, int value, List<string>? mailIds)
    {
        if (mailIds is not { Count: > 0 })
            return;
        Run(label, Transaction.Write, command =>
        {
            foreach (string[] ids in mailIds.Chunk(rangeSize))
                command.Execute($"update {MAIL_TABLE} set {column} = {command.Bind(value)} where {MAIL_COLUMN_MAIL_ID} in {command.BindAll(ids)}");
        });
    }
}
