using Microsoft.Data.Sqlite;
using static Plugins.ORVKStageMailSDK.MailDBDefinition;

namespace Plugins.ORVKStageMailSDK;

internal sealed partial class MailDBManager
{
    private const string PagesLabel = "getMailListBeforeTimeMarks err:";

    /// <summary>
    /// The top-order mails of each type that <paramref name="topOrderMailTypes"/> lacks; those types are appended to it.
    /// The result has a list for every requested type.
    /// </summary>
    public Dictionary<int, List<ORVKMailData>> getTopOrderMailList(int[]? mailTypes, List<int> topOrderMailTypes, string[]? exclusiveMails) =>
        ReadPerType(mailTypes, exclusiveMails, (reader, type) =>
        {
            if (topOrderMailTypes.Contains(type))
                return;
            reader.ReadTopOrder(type);
            topOrderMailTypes.Add(type);
        });

    /// <summary>
    /// For each type the next page of mails without top order: those created before the type's time mark, newest first.
    /// The mark then moves to the oldest of them.
    /// </summary>
    public Dictionary<int, List<ORVKMailData>> getMailListBeforeTimeMarks(
        int[]? mailTypes, Dictionary<int, long>? timeMarks, int count, string[]? exclusiveMails) =>
        ReadPerType(mailTypes, exclusiveMails, (reader, type) =>
        {
            long mark = long.MaxValue;
            CommonUtil.GetValueFromDictionary(timeMarks, type, ref mark);
            CommonUtil.SetValueFromDictionary(timeMarks, type, reader.ReadPage(type, mark, count));
        });

    private Dictionary<int, List<ORVKMailData>> ReadPerType(int[]? mailTypes, string[]? exclusiveMails, Action<PerTypeReader, int> readType)
    {
        var lists = new Dictionary<int, List<ORVKMailData>>();
        if (mailTypes is not { Length: > 0 })
            return lists;
        bool needContent = ConfigManager.mGameConfig.needContent;
        bool succeeded = Run(PagesLabel, Transaction.Read, command =>
        {
            foreach (int type in mailTypes)
                lists.Add(type, []);
            // The locked list overlaps the others, so a mail could come twice.
            bool tracksIds = exclusiveMails is { Length: > 0 } || lists.ContainsKey(ORVKStageMailSDK.mLockedMailType);
            var reader = new PerTypeReader(command, roleId, needContent, lists, seenIds: tracksIds ? [.. exclusiveMails ?? []] : null);
            foreach (int type in mailTypes)
                readType(reader, type);
        });
        if (succeeded && needContent)
            FillFromFiles(lists.Values.SelectMany(list => list), PagesLabel);
        return lists;
    }

    /// <summary>Fills the lists of one call, type by type.</summary>
    private sealed class PerTypeReader(
        SqliteCommand command, long roleId, bool needContent, Dictionary<int, List<ORVKMailData>> lists, HashSet<string>? seenIds)
    {
        private const int Locked = ORVKStageMailSDK.mLockedMailType;
        private const int SendBox = ORVKStageMailSDK.mSendBoxMailType;

        public void ReadTopOrder(int type) => Read(type, $"{ConditionOf(type)} and {MAIL_COLUMN_ORDER} > 0");

        /// <summary>Returns the type's new time mark.</summary>
        public long ReadPage(int type, long mark, int count)
        {
            string condition = $"{MAIL_COLUMN_CREATE_TIME} < {command.Bind(mark)} and {ConditionOf(type)} and {MAIL_COLUMN_ORDER} = 0";
            // Row ids first: in a single statement SQLite joins and copies every mail of the type before it sorts.
            string page = $"select {_ID} from {MAIL_TABLE} where {condition} {NewestFirst} limit {command.Bind(count)}";
            return Read(type, $"{MAIL_TABLE}.{_ID} in ({page})") ?? mark;
        }

        private string ConditionOf(int type) => type switch
        {
            Locked => $"{MAIL_COLUMN_IS_LOCK} = {MAIL_LOCKED}",
            SendBox => $"{MAIL_COLUMN_FROM_ROLE_ID} = {command.Bind(roleId)}",
            _ => $"{MAIL_COLUMN_TO_ROLE_ID} = {command.Bind(roleId)} and {MAIL_COLUMN_MAIL_TYPE} = {command.Bind(type)}",
        };

        /// <summary>Returns the creation time of the last row that belongs to the type; null without one.</summary>
        private long? Read(int type, string condition)
        {
            long? lastTime = null;
            foreach (SqliteDataReader row in command.Rows($"{(needContent ? SelectJoined : $"select * from {MAIL_TABLE}")} where {condition} {NewestFirst}"))
            {
                bool isSendBox = HasSendBoxBit(row, row.GetOrdinal(MAIL_COLUMN_SF));
                if (type != Locked && isSendBox != (type == SendBox))
                    continue;
                if (seenIds?.Add(row.GetString(row.GetOrdinal(MAIL_COLUMN_MAIL_ID))) == false)
                    continue;
                // An unreadable row moves the mark too, or it would hide every older mail.
                lastTime = row.GetInt64(row.GetOrdinal(MAIL_COLUMN_CREATE_TIME));
                if ((needContent ? ReadJoinedMail(row, PagesLabel) : ORVKMailData.fromReader(row)) is { } mail)
                    Add(type, mail);
            }

            return lastTime;
        }

        private void Add(int type, ORVKMailData mail)
        {
            lists[type].Add(mail);
            if (type == Locked)
                lists.GetValueOrDefault(mail.mIsSendBoxMail ? SendBox : mail.mailType)?.Add(mail);
            else if (mail.isLock)
                lists.GetValueOrDefault(Locked)?.Add(mail);
        }
    }
}
