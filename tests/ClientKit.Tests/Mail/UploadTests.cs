using System.IO.Compression;
using Plugins.ORVKPictureSDK;
using Plugins.ORVKStageMailSDK;
using Services.Mail;

namespace ClientKit.Tests.Mail;

public sealed class UploadTests : MailFixture
{
    private AssetService Assets => Kit.Services.Assets;

    [Fact]
    public void A_game_file_is_uploaded_as_a_signed_form()
    {
        Init();
        OvFileResult<OvUploadFileModel> result = UploadGameFile([0, 255, 13, 10]);

        Assert.True(result.IsSuccess, result.ToString());
        Assert.Equal("狼.bin", result.data!.filename);
        Upload upload = Assert.Single(Assets.Uploads);
        Assert.Equal([0, 255, 13, 10], upload.Bytes);
        Assert.Equal("moduleType=game purposeType=test extra= isFull=true mediaType=file", Fields(upload));
    }

    [Fact]
    public void Upload_failures_reach_the_callback_once()
    {
        var results = new List<string?>();
        Sdk.UploadFileBytesForGame([], "a", "test", result =>
        {
            results.Add(result.message);
            throw new InvalidOperationException();
        });
        Assert.Equal(["fileData is empty"], results);

        // Before init the secret is unknown, and the service's refusal is passed on as it is.
        Assert.Equal("wrong signature", UploadGameFile([1]).message);
        foreach ((int? status, string? answer) in ((int?, string?)[])[(500, null), (204, null), (null, "no JSON")])
        {
            (Assets.Traffic.Status, Assets.Traffic.Answer) = (status, answer);
            Assert.Equal(-1, UploadGameFile([1]).code);
        }
    }

    [Fact]
    public void A_login_deletes_old_logs_and_the_requested_days_log_is_uploaded()
    {
        Host.UtcNow = new DateTime(2024, 2, 1, 12, 0, 0, DateTimeKind.Utc);
        string folder = Directory.CreateDirectory(Kit.Persistent + "/42s.mail.cache").FullName;
        string old = LogFile("old", TimeSpan.FromDays(16)), requested = LogFile("requested", TimeSpan.FromDays(16) - TimeSpan.FromHours(1));
        Init();
        Assert.Equal((false, true), (File.Exists(old), File.Exists(requested)));

        ConfigManager.getConfig().logUploadDate = 20240116;
        Task.Run(ORVKMailSDKLog.UploadLogFile).Wait();
        Host.WaitUntil(() => Logged("upload log file success"));
        Upload upload = Assert.Single(Assets.Uploads);
        Assert.Equal("20240116Upload.zip", upload.FileName);
        Assert.Equal("extra= moduleType=commondata purposeType=debug mediaType=log day=20240116", Fields(upload));
        using var zip = new ZipArchive(new MemoryStream(upload.Bytes));
        Assert.Equal("MailSDKLog_requested.txt", Assert.Single(zip.Entries).FullName);
        Assert.Equal("requested", new StreamReader(zip.Entries[0].Open()).ReadToEnd());

        string LogFile(string name, TimeSpan age)
        {
            string path = $"{folder}/MailSDKLog_{name}.txt";
            File.WriteAllText(path, name);
            File.SetCreationTimeUtc(path, Host.UtcNow - age);
            File.SetLastWriteTimeUtc(path, Host.UtcNow - age);
            return path;
        }
    }

    private static string Fields(Upload upload) => string.Join(' ', upload.Fields.Select(field => $"{field.Key}={field.Value}"));

    private OvFileResult<OvUploadFileModel> UploadGameFile(byte[] bytes)
    {
        var results = new List<OvFileResult<OvUploadFileModel>>();
        Sdk.UploadFileBytesForGame(bytes, "狼.bin", "test", results.Add);
        Host.WaitUntil(() => results.Count > 0);
        return Assert.Single(results);
    }
}
