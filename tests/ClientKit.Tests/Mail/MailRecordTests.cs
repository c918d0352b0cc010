using Engine.Hosting;
using Microsoft.Data.Sqlite;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.Mail;

public sealed class MailRecordTests : IDisposable
{
    private static readonly string fullMail = """
        {"mailId":"a","mailType":1,"fromRoleId":10000000401,"toRoleId":3,"toRoleIdList":[3,4],"title":"狼","content":"内容","contentId":"c","updateTime":5,
        "flags":["f"],"userdata":"u","reward":"r","rewardTaken":true,"readStatus":false,"createTime":6,"isLock":true,"isDel":false,"lifetime":7,
        "version":"v","allianceId":"w","order":200,"statisticData":{"creatorId":8,"statisticId":"s","timeout":9,"reply":"A"},"subTitle":"t",
        "mIsSendBoxMail":true,"sf":2}
        """.ReplaceLineEndings("");

    private readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_mail_survives_json_and_the_database()
    {
        ORVKMailData mail = MailJson.Read<ORVKMailData>(fullMail.Replace("\"mIsSendBoxMail\":true,", ""));
        Assert.Equal(fullMail, MailJson.Write(mail));
        Assert.Equal(fullMail, MailJson.Write(StoreAndRead(mail)));
    }

    [Fact]
    public void A_server_gzipped_mail_is_stored_as_it_came_and_null_members_are_tolerated()
    {
        var mail = new ORVKMailData { sf = 3, content = GzipUtils.gzip("内容"), flags = null, toRoleIdList = null, title = null! };
        ORVKMailData read = StoreAndRead(mail)!;
        Assert.Equal(("内容", "", true, true), (read.content, read.title, read.isServerGzip(), read.mIsSendBoxMail));
        Assert.Empty(read.flags!);
        Assert.Null(read.toRoleIdList);
    }

    [Fact]
    public void A_row_with_bad_content_or_a_missing_column_reads_as_null()
    {
        Assert.Null(StoreAndRead(new ORVKMailData { sf = 1, content = "not packed" }));
        Assert.Null(StoreAndRead(new ORVKMailData(), withoutContent: true));
        Assert.Equal(2, host.Entries.Count(entry => entry.Text.Contains("ORVKMailData fromJson err:")));
    }

    [Fact]
    public void FromJson_returns_null_for_empty_or_malformed_text_and_logs_only_the_latter()
    {
        Assert.Null(ORVKMailListInfo.fromJson(""));
        Assert.Null(ORVKMailListInfo.fromJson(null));
        Assert.Empty(host.Entries);
        Assert.Null(ORVKMailListInfo.fromJson("{"));
        Assert.Contains("ORVKMailListInfo fromJson err:", Assert.Single(host.Entries).Text);
        Assert.Equal("a", ORVKMailListInfo.fromJson($$$"""{"mailList":{"-7":[{{{fullMail}}}]}}""")!.mailList![-7][0].mailId);
    }

    [Theory]
    [InlineData("[1,2,1]", """{"1":6,"2":5}""")]
    [InlineData("[1,2]", "null")]
    public void Unread_counts_are_read_from_parallel_arrays_of_equal_length(string types, string map) =>
        Assert.Equal($$"""{"unreadCount":3,"mailTypeMap":{{map}},"allCountTypeMap":null}""",
            MailJson.Write(ORVKMailUnreadInfo.fromJson($$"""{"unreadCount":3,"mailTypes":{{types}},"unreadCounts":[4,5,6]}""")));

    private static ORVKMailData? StoreAndRead(ORVKMailData mail, bool withoutContent = false)
    {
        using var database = new SqliteConnection("Data Source=:memory:");
        database.Open();
        using SqliteCommand command = database.CreateCommand();
        mail.SetParam(command.Parameters, withoutContent);
        command.CommandText = "SELECT " + string.Join(',', command.Parameters.Cast<SqliteParameter>().Select(p => $"@{p.ParameterName} AS {p.ParameterName}"));
        using SqliteDataReader row = command.ExecuteReader();
        row.Read();
        return ORVKMailData.fromReader(row);
    }
}
