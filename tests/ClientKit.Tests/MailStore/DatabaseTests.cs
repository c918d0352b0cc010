using Engine.Application;
using Microsoft.Data.Sqlite;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.MailStore;

public sealed class DatabaseTests : StoreFixture
{
    private const int Locked = ORVKStageMailSDK.mLockedMailType;
    private const int SendBox = ORVKStageMailSDK.mSendBoxMailType;
    private const string VersionKey = "42s.local_DataBase_version";
    private const string PullAllKey = "42s.pull_all_mail_version";

    private static readonly string large = new('x', 1 << 20);

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void An_older_database_is_migrated_and_keeps_its_mails(int version)
    {
        WriteOldDatabase(DatabaseFile, version);
        Preferences.SetInt(VersionKey, version);
        OpenStore();

        Database.insertMails([Mail("new", 2, mail => mail.subTitle = "sub")]);
        Assert.Equal("old text", Database.getMailInfoById("old")!.content);
        Assert.Equal("sub", Database.getMailInfoById("new")!.subTitle);
        Assert.Equal(5, Preferences.GetInt(VersionKey));
        Assert.True(Logged($"fromVersion(EnumDBVersion_{version})--->toVersion(EnumDBVersion_5)"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_failed_migration_or_clearing_stores_no_version()
    {
        WriteOldDatabase(DatabaseFile, 0);
        Sql("alter table Mail add topOrder; create trigger keep before delete on Mail begin select raise(abort, 'kept'); end");
        Link.Configuration["pullAllFromServerVersion"] = 9;
        OpenStore();

        Assert.True(Logged("CheckStatisticsColum err:") && Logged("clearDB err:"));
        Assert.Equal((0, 0), (Preferences.GetInt(VersionKey), Preferences.GetInt(PullAllKey)));
    }

    [Theory]
    [InlineData("pullAllFromServerVersion", 5, 1, 5)]
    [InlineData("pullAllFromServerVersion", 6, 0, 6)]
    [InlineData("pullAllSwitch", 1, 0, 0)]
    public void The_configuration_can_empty_the_database(string key, int value, int mailsLeft, int storedVersion)
    {
        OpenStore();
        Database.insertMails([Mail("a", 1)]);
        Sdk.destroyMailSDK();
        Link.Configuration[key] = value;
        OpenStore();

        Assert.Equal((mailsLeft, storedVersion), (Database.getMailList().Count, Preferences.GetInt(PullAllKey)));
    }

    [Fact]
    public void A_new_database_has_its_indexes_and_the_rollback_journal()
    {
        OpenStore();
        Assert.Equal(5, Sql("select name from sqlite_master where type = 'index'").Count);
        Assert.Equal((true, false), (Database.isTableExists("MailContent"), Database.isTableExists("Other")));
        Assert.False(Database.IsWALModel());
        Assert.True(Database.SetDELETEModel());
        Assert.True(Database.SetWALModel());
    }

    [Fact]
    public void Closing_wakes_a_waiting_borrower_and_closes_commands_that_come_back()
    {
        OpenStore();
        MailDBManager database = Database;
        SqliteCommand[] lent = [.. Enumerable.Range(0, 5).Select(_ => database.getSqliteCmd(needCheckInit: true)!)];
        SqliteCommand? sixth = lent[0];
        var waiter = new Thread(() => sixth = database.getSqliteCmd(needCheckInit: true));
        waiter.Start();
        Host.WaitUntil(() => waiter.ThreadState == ThreadState.WaitSleepJoin);

        database.CloseConnection();
        waiter.Join();
        SqliteConnection connection = lent[0].Connection!;
        Array.ForEach(lent, command => database.returnSqliteCmd(command, needCheckInit: true));
        Assert.Null(sixth);
        Assert.Equal(System.Data.ConnectionState.Closed, connection.State);
        Assert.Empty(database.getMailList());
        Assert.True(Logged("MailDBManager database is not initialized"));
    }

    [Fact]
    public void Only_a_newer_record_replaces_a_row_and_one_bad_record_rolls_the_call_back()
    {
        OpenStore();
        Database.insertMails([Mail("a", 5, mail => mail.title = null!), Mail("b", 5)]);
        Database.insertMails([Mail("a", 5, mail => mail.title = "same time"), Mail("b", 6, mail => mail.title = "newer")]);
        Database.insertMails([Mail("c", 1), null!]);

        Assert.Equal(["a:", "b:newer"], Sql("select MailId || ':' || Title from Mail"));
        Assert.True(Logged("MailDBManager insertMails err:"));
    }

    [Fact]
    public void Writers_side_by_side_keep_one_row_per_mail()
    {
        OpenStore();
        MailDBManager database = Database;
        Parallel.For(1, 4, time => database.insertMails([.. Enumerable.Range(0, 200).Select(i => Mail($"m{i}", time))]));
        Assert.Equal(Enumerable.Repeat("3", 200), Sql("select UpdateTime from Mail"));
    }

    [Fact]
    public void A_page_is_read_while_a_write_the_size_of_a_sync_batch_is_open()
    {
        OpenStore();
        Database.insertMails([Mail("a", 1)]);
        SqliteCommand writer = Database.getSqliteCmd(needCheckInit: true)!;
        writer.Execute("begin immediate; insert into MailContent(Content) values(hex(zeroblob(4000000)))");

        Assert.Equal(["a"], Ids(Database.getMailListBeforeTimeMarks([1], null, 9, null)[1]));
        writer.Execute("rollback");
        Database.returnSqliteCmd(writer, needCheckInit: true);
    }

    [Fact]
    public void A_content_is_read_back_from_the_row_the_content_table_or_a_file()
    {
        OpenStore(needContent: true);
        Database.insertMails(
        [
            Mail("inline", 4, mail => mail.content = "in the row"),
            Mail("packed", 3, mail => (mail.content, mail.sf) = (GzipUtils.gzip("from the service"), 1)),
            Mail("table", 2, mail => mail.contentId = "c1"),
            Mail("file", 1, mail => mail.contentId = "c2"),
        ]);
        Database.insertMailContents([Mail("table", 0, mail => mail.content = large[1..]), Mail("file", 0, mail => mail.content = large)]);

        string[] contents = ["in the row", "from the service", large[1..], large];
        Assert.Equal(contents, Database.getMailListBeforeTimeMarks([1], null, 9, null)[1].Select(mail => mail.content));
        List<ORVKMailData> byId = Database.getMailInfosById(["file", "packed", "inline", "table", "none"]);
        Assert.Equal(contents, byId.OrderBy(mail => -mail.createTime).Select(mail => mail.content));
        Assert.Equal([large[1..], large, ""], ((string[])["table", "file", "none"]).Select(Database.getMailContent));
        Assert.Equal(["file"], Directory.GetFiles(RoleFolder + "/MailContentDir").Select(Path.GetFileName));
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("c1", false)]
    [InlineData("c1", true)]
    public void A_new_content_id_drops_the_old_content_and_the_same_id_keeps_it(string oldId, bool isLarge)
    {
        OpenStore();
        Database.insertMails([Mail("a", 1, mail => (mail.contentId, mail.content) = (oldId, "old"))]);
        if (isLarge)
            Database.insertMailContent(Mail("a", 1, mail => mail.content = large));

        Database.insertMails([Mail("a", 2, mail => mail.contentId = oldId)]);
        Assert.Equal("old", Database.getMailInfoById("a")!.content);
        Database.insertMails([Mail("a", 3, mail => mail.contentId = "c2")]);
        Assert.Equal(("", ""), (Database.getMailInfoById("a")!.content, Database.getMailContent("a")));
    }

    [Fact]
    public void A_content_that_was_stored_before_its_mail_does_not_list_the_mail_twice()
    {
        OpenStore();
        Database.insertMailContent(Mail("a", 1, mail => mail.content = "early"));
        Database.insertMails([Mail("a", 1, mail => mail.contentId = "c")]);
        Assert.Single(Database.getMailInfosById(["a"]));
    }

    [Fact]
    public void Hostile_mail_ids_touch_nothing_outside_the_role_folder()
    {
        OpenStore();
        string outside = Path.Combine(Kit.Persistent, "outside");
        File.WriteAllText(outside, "untouched");
        List<string> ids = ["../../outside", outside, "..", "", new('i', 1000), "x'); drop table Mail; --", "nul\0"];
        string[] before = Directory.GetFileSystemEntries(Kit.Persistent);

        Database.insertMails([.. ids.Select(id => Mail(id, 1, mail => mail.contentId = "c"))]);
        Assert.All(ids, id => Assert.Equal("", Database.getMailContent(id)));
        ids.ForEach(id => Database.insertMailContent(Mail(id, 1, mail => mail.content = large)));
        Assert.All(ids.Where(id => id != ""), id => Assert.Equal(large.Length, Database.getMailContent(id).Length));
        Database.deleteMails(ids);

        Assert.Equal("untouched", File.ReadAllText(outside));
        Assert.Equal(before, Directory.GetFileSystemEntries(Kit.Persistent));
        Assert.Empty(Directory.GetFiles(RoleFolder + "/MailContentDir"));
        Assert.Equal(["0", "0"], Sql("select count(*) from Mail union all select count(*) from MailContent"));
    }

    [Fact]
    public void An_unreadable_row_hides_no_other_mail()
    {
        OpenStore(needContent: true);
        Database.insertMails([.. Enumerable.Range(1, 4).Select(i => Mail($"m{i}", i, mail => mail.contentId = "c"))]);
        Sql("update Mail set Flags = '{' where MailId in ('m4', 'm3'); update MailContent set Content = 'not gzip' where MailId = 'm2'");
        Dictionary<int, long> marks = [];

        Assert.Empty(Database.getMailListBeforeTimeMarks([1], marks, 2, null)[1]);
        Assert.Equal(["not gzip", ""], Database.getMailListBeforeTimeMarks([1], marks, 2, null)[1].Select(mail => mail.content));
        Assert.Equal(["m1", "m2"], Ids(Database.getMailInfosById(["m4", "m1", "m3", "m2"])).Order());
        Assert.Equal(["m2", "m1"], Ids(Database.getMailListAfterTime(0, 2)));
    }

    [Fact]
    public void Id_lists_longer_than_one_statement_are_handled_whole()
    {
        OpenStore();
        List<string> ids = [.. Enumerable.Range(0, 41).Select(i => $"m{i}")];
        Database.insertMails([.. ids.Append("other").Select(id => Mail(id, 1))]);

        Database.readMails(ids);
        Database.lockMails(ids);
        Database.unLockMails(ids[20..]);
        Assert.Equal(ids[20..].Order(), Database.GetUnLockMailIds([.. ids, "other"], excludeUnread: true, excludeLocked: true, excludeReward: false).Order());
        Assert.Equal(41, Database.GetUnLockMailIds([.. ids], excludeUnread: false, excludeLocked: false, excludeReward: false).Count);
        Assert.Equal((41, 41), (Database.getMailInfosById(ids).Count, Database.getMailFiledValues(ids, ["Title"]).Count));
        Database.deleteMails(ids);
        Assert.Equal(["other", "other"], Sql("select MailId from Mail union all select MailId from MailContent"));
    }

    [Fact]
    public void Lookups_filter_by_state_and_type_newest_first()
    {
        OpenWithMixedMails();
        Assert.Equal(["sent", "top", "gift", "plain"], Database.getAllUnreadMailIdList(isUnread: true));
        Assert.Equal(["taken", "locked"], Database.getAllUnreadMailIdList(isUnread: false));
        Assert.Equal(["gift"], Database.getUnreadMailIdListByTypes([2, 9], isUnread: true));
        Assert.Equal(["taken"], Database.GetAllMailIdList(excludeUnread: true, excludeLocked: true, excludeReward: true));
        Assert.Equal(["taken"], Database.GetMailIdListByTypes([2], excludeUnread: false, excludeLocked: false, excludeReward: true));
        Assert.Equal([1, 2, 3], Database.getMailTypeList(bSelfMail: true).Order());
        Assert.Equal((6, 6L), (Database.getAllMailIdAndUpdateTime(out long newest).Count, newest));
        Assert.Equal((6L, 7L), (Database.GetMaxCreateTime(), Database.getLastUpdateTime()));
        Assert.Equal((true, 7L), (Database.isMailExistInDB("deleted", out long updateTime), updateTime));
        Assert.Equal((false, true, 1, -1), (Database.getMailReadStatus("plain"), Database.getMailReadStatus("none"),
            Database.getMailLockStatus("locked"), Database.getMailLockStatus("none")));
        Assert.Equal((false, "c"), (Database.isMailExistInDB("none", out _), Database.getMailContentId("plain")));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Counts_and_time_ranges_leave_out_what_the_caller_excludes()
    {
        OpenWithMixedMails();
        var unread = new ORVKMailUnreadInfo();
        Database.getUnreadMails(unread, ["plain"], [2]);
        Assert.Equal(2, unread.unreadCount);
        Assert.Equal(new Dictionary<int, int> { [1] = 1, [SendBox] = 1 }, unread.mailTypeMap);
        Assert.Equal((1, 1, 0), (Database.getUnRewardMailCount([2], isUnReward: true, null), Database.getUnRewardMailCount([2], isUnReward: false, null),
            Database.getUnRewardMailCount([2], isUnReward: true, ["gift"])));
        Assert.Equal(["top", "locked"], Ids(Database.getMailListAfterTime([1, 3], 1, ["sent"])));
        Assert.Equal(["gift"], Ids(Database.getMailListBeforeTime([1, 2], 4, 0, null)));
        Assert.Empty(Database.getMailListBeforeTime([], 9, null));
        Assert.Empty(Errors);
        Assert.Empty(Database.getMailListBeforeTime([1, 1], 9, null));
        Assert.True(Logged("getMailListBeforeTime err:"));
    }

    [Theory]
    [InlineData(Locked, SendBox, 1)]
    [InlineData(1, SendBox, Locked)]
    public void Pages_list_locked_and_sent_mails_under_their_pseudo_types_once(int first, int second, int third)
    {
        OpenWithMixedMails();
        Dictionary<int, List<ORVKMailData>> pages = Database.getMailListBeforeTimeMarks([first, second, third], [], 9, null);
        Assert.Equal(["locked", "plain"], Ids(pages[1]));
        Assert.Equal(["locked"], Ids(pages[Locked]));
        Assert.Equal(["sent"], Ids(pages[SendBox]));
    }

    [Fact]
    public void Single_columns_and_whole_records_can_be_rewritten()
    {
        OpenWithMixedMails();
        Database.UpdateMailFiledValues(new() { ["plain"] = [new("topOrder", 200), new("Title", "it's")] });
        Dictionary<string, object> values = Database.getMailFiledValues(["plain"], ["topOrder", "MailType", "CreateTime", "Title"])["plain"];
        Assert.Equal([(byte)200, 1, 1L, "it's", "plain"], values.Values);

        ORVKMailData older = Mail("gift", 0, mail => (mail.title, mail.content) = ("rewritten", "text"));
        Database.updateMail(older);
        Database.updateMailContent(older);
        Assert.Equal(("rewritten", "text"), (Database.getMailInfoById("gift")!.title, Database.getMailInfoById("gift")!.content));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    public void A_damaged_database_is_replaced_and_filled_again(int soundPages)
    {
        const int pageSize = 4096;
        Mailbox.Fill(100);
        StartStore();
        Sdk.destroyMailSDK();
        byte[] file = File.ReadAllBytes(DatabaseFile);
        file.AsSpan(soundPages * pageSize).Fill(7);
        File.WriteAllBytes(DatabaseFile, file);
        StartStore();
        Reconnect();

        Assert.Equal(100, PageIds(count: 100).Length);
    }

    private static ORVKMailData Mail(string id, long time, Action<ORVKMailData>? change = null)
    {
        var mail = new ORVKMailData { mailId = id, mailType = 1, toRoleId = Role, createTime = time, updateTime = time };
        change?.Invoke(mail);
        return mail;
    }

    private void OpenWithMixedMails()
    {
        OpenStore();
        Database.insertMails(
        [
            Mail("plain", 1, mail => mail.contentId = "c"),
            Mail("locked", 2, mail => (mail.isLock, mail.readStatus) = (true, true)),
            Mail("gift", 3, mail => (mail.mailType, mail.reward) = (2, "gold")),
            Mail("taken", 4, mail => (mail.mailType, mail.reward, mail.rewardTaken, mail.readStatus) = (2, "gold", true, true)),
            Mail("top", 5, mail => mail.order = 1),
            Mail("sent", 6, mail => (mail.fromRoleId, mail.sf) = (Role, 2)),
            Mail("deleted", 7, mail => (mail.mailType, mail.isDel) = (3, true)),
        ]);
    }
}
