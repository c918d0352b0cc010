using System.Runtime.CompilerServices;
using Plugins.ORVKCommonDataSDK;
using Services.Texts;

namespace ClientKit.Tests.CommonData;

public sealed class LanguageTests
{
    private static CommonDataLanguageManager Texts => CommonDataLanguageManager.Instance;

    [Fact]
    public void A_downloaded_table_adds_keys_but_does_not_override_built_in_ones()
    {
        using var kit = new Kit();
        kit.Services.Texts.Archive = TextService.Zip(
            ("ORVK_Common_Data_en.txt", "destroyed_player=changed\r\nextra = A=B \n=x\nempty=\n"), ("ORVK_Common_Data_zh.txt", "extra=中"));
        kit.Services.Texts.ErrorTips = """{"1":{"dialogId":"extra","tipType":1},"2":{"dialogId":"extra","tipType":2}}""";
        Assert.Equal("", Texts.GetLanguage("extra"));
        Load(kit, () => Texts.GetLanguage("extra") == " A=B " && Texts.GetErrCondeLan("1") != "");
        Assert.Equal(("Former player", "", " A=B ", "", ""),
            (Texts.GetLanguage("destroyed_player"), Texts.GetLanguage("empty"),
                Texts.GetErrCondeLan("1"), Texts.GetErrCondeLan("2"), Texts.GetErrCondeLan("3")));
        Texts.ChangeLan("zh");
        Texts.ChangeLan("");
        Assert.Equal(("已注销的玩家", "中"), (Texts.GetLanguage("destroyed_player"), Texts.GetLanguage("extra")));
        Assert.Equal("""{"lanVersion": 1}""", File.ReadAllText(kit.Persistent + "/commonData/localizationResource/CommonDataLanVersion.txt"));
    }

    [Theory]
    [InlineData("checksum")]
    [InlineData("status")]
    [InlineData("delay")]
    [InlineData("outside")]
    [InlineData("name")]
    public void A_failed_or_pending_download_leaves_the_old_texts(string fault)
    {
        using var kit = new Kit();
        Load(kit, () => Texts.GetLanguage("maintenance") != "");
        kit.Restart();
        kit.Services.Texts.ArchiveVersion = 2;
        if (fault == "status")
            kit.Services.Texts.Traffic.Status = 500;
        else if (fault == "delay")
            kit.Services.Texts.Traffic.Hold();
        else if (fault == "outside")
            kit.Services.Texts.Archive = TextService.Zip(("../../escaped.txt", "a=b"));
        else
            kit.Services.Configuration.Change = data =>
                data["commondata"]![fault == "name" ? "localizationResourceUrl" : "localizationResourceMd5"] = "http://127.0.0.1/..%2Fx";
        Load(kit, () => Texts.GetLanguage("maintenance") != "");
        Assert.Contains("\": 1}", File.ReadAllText(kit.Persistent + "/commonData/localizationResource/CommonDataLanVersion.txt"));
        Assert.False(File.Exists(kit.Persistent + "/escaped.txt"));
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(4, 0)]
    [InlineData(5, 1)]
    [InlineData(6, 1)]
    public void Texts_are_fetched_unless_the_local_ones_are_newer(int configured, int downloads)
    {
        using var kit = new Kit();
        string folder = Directory.CreateDirectory(kit.Persistent + "/commonData/localizationResource").FullName;
        File.WriteAllText(folder + "/CommonDataLanVersion.txt", """{"lanVersion": 5}""");
        kit.Services.Texts.ArchiveVersion = configured;
        Load(kit, () => Texts.GetErrCondeLan("1001") != "" || configured < 5 && kit.Services.Texts.Traffic.Calls.Count > 0);
        Assert.Equal(downloads, kit.Services.Texts.Traffic.Calls.Count(call => call.Path == TextService.ArchivePath));
    }

    [Fact]
    public void Error_tips_are_fetched_when_version_or_content_differ()
    {
        using var kit = new Kit();
        TextService texts = kit.Services.Texts;
        int fetched = 0;
        foreach (bool changes in (bool[])[true, false, true])
        {
            if (changes)
                texts.ErrorTipsVersion++;
            string file = kit.Persistent + "/commonData/errCodeConfig/errConfigVersion.txt";
            Load(kit, () => File.Exists(file) && File.ReadAllText(file) == texts.ErrorTipsVersion.ToString() && Texts.GetErrCondeLan("1001") != "");
            fetched += changes ? 1 : 0;
            Assert.Equal(fetched, texts.Traffic.Calls.Count(call => call.Path == TextService.ErrorTipsPath));
            kit.Restart();
        }
    }

    [Theory]
    [InlineData(404, null)]
    [InlineData(null, "<html>")]
    public void The_old_error_tips_stay_unless_readable_new_ones_arrive(int? status, string? answer)
    {
        using var kit = new Kit();
        Load(kit, () => Texts.GetErrCondeLan("1001") != "");
        kit.Restart();
        TextService texts = kit.Services.Texts;
        texts.ErrorTipsVersion++;
        (texts.Traffic.Status, texts.Traffic.Answer) = (status, answer);
        string failure = status == null ? "parse errCodeTipConfig err" : "DownloadErrConfig err";
        Load(kit, () => kit.Host.Entries.Any(entry => entry.Text.Contains(failure)) && Texts.GetLanguage("maintenance") != "");
        Assert.NotEqual("", Texts.GetErrCondeLan("1001"));
        kit.Restart();
        (texts.Traffic.Status, texts.Traffic.Answer) = (null, null);
        texts.ErrorTipsVersion--;
        int requests = texts.Traffic.Calls.Count(call => call.Path == TextService.ErrorTipsPath);
        Load(kit, () => Texts.GetErrCondeLan("1001") != "");
        Assert.Equal(requests, texts.Traffic.Calls.Count(call => call.Path == TextService.ErrorTipsPath));
    }

    private static void Load(Kit kit, Func<bool> until, [CallerArgumentExpression(nameof(until))] string text = "")
    {
        Kit.Init();
        kit.Load();
        kit.Host.WaitUntil(until, text: text);
    }
}
