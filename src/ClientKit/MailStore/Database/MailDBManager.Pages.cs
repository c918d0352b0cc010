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
        private const string NewestRowFirst = $"{NewestFirst}, {MAIL_TABLE}.{_ID} desc";

        private static readonly string SendBoxBit = $"(ifnull({MAIL_COLUMN_SF}, 0) & {ORVKMailFlag.ORVKMailFlag_SendBoxMail})";

        public void ReadTopOrder(int type) => Read(type, $"{ConditionOf(type)} and {MAIL_COLUMN_ORDER} > 0", out _);

        /// <summary>Reads pages until one has a mail that isn't listed yet, and returns the type's new time mark.</summary>
        public long ReadPage(int type, long mark, int count)
        {
            bool hasMail = false;
            while (!hasMail && ReadRows(type, mark, count, out hasMail) is { } oldest)
                mark = oldest;
            return mark;
        }

        private string ConditionOf(int type) => type switch
        {
            Locked => $"{MAIL_COLUMN_IS_LOCK} = {MAIL_LOCKED}",
            SendBox => $"{MAIL_COLUMN_FROM_ROLE_ID} = {command.Bind(roleId)} and {SendBoxBit} != 0",
            _ => $"{MAIL_COLUMN_TO_ROLE_ID} = {command.Bind(roleId)} and {MAIL_COLUMN_MAIL_TYPE} = {command.Bind(type)} and {SendBoxBit} = 0",
        };

        private string OrdinaryOf(int type) => $"{ConditionOf(type)} and {MAIL_COLUMN_ORDER} = 0";

        /// <summary>Returns the creation time of the last row; null without one.</summary>
        private long? ReadRows(int type, long mark, int count, out bool hasMail)
        {
            // Row ids first: in a single statement SQLite joins and copies every mail of the type before it sorts.
            string page = $"select {_ID} from {MAIL_TABLE} where {MAIL_COLUMN_CREATE_TIME} < {command.Bind(mark)} and {OrdinaryOf(type)} "
                + $"{NewestRowFirst} limit {command.Bind(count)}";
            if (Read(type, $"{MAIL_TABLE}.{_ID} in ({page})", out hasMail) is not var (time, rowId))
                return null;
            // The next page begins below this time, so the rest that was created at the same time comes now.
            string rest = $"{MAIL_COLUMN_CREATE_TIME} = {command.Bind(time)} and {MAIL_TABLE}.{_ID} < {command.Bind(rowId)}";
            Read(type, $"{rest} and {OrdinaryOf(type)}", out bool hasMore);
            hasMail |= hasMore;
            return time;
        }

        /// <summary>Returns the last row; null without one.</summary>
        private (long CreateTime, long RowId)? Read(int type, string condition, out bool hasMail)
        {
            (long, long)? last = null;
            hasMail = false;
            string select = needContent ? SelectJoined : $"select * from {MAIL_TABLE}";
            foreach (SqliteDataReader row in command.Rows($"{select} where {condition} {NewestRowFirst}"))
            {
                // A row that is left out or can't be read moves the mark too, or it would hide every older mail.
                last = (row.GetInt64(row.GetOrdinal(MAIL_COLUMN_CREATE_TIME)), row.GetInt64(row.GetOrdinal(_ID)));
                if (seenIds?.Add(row.GetString(row.GetOrdinal(MAIL_COLUMN_MAIL_ID))) == false)
                    continue;
                hasMail = true;
                if ((needContent ? ReadJoinedMail(row, PagesLabel) : ORVKMailData.fromReader(row)) is { } mail)
                    Add(type, mail);
            }

            return last;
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
