using Engine.Application;
using Engine.Assets;
using Engine.Hosting;
using Engine.Scene;
using QUON.Downloader;

namespace Client.Tests.Startup;

public sealed class LanguageTests : IDisposable
{
    private const string Table = """
        {"en":{"CHECK_VERSION":"Checking","system_errorcode_S_5":"five","system_errorcode_22513":"no network"},
         "fr":{"CHECK_VERSION":"Vérification"},"de":{"Exit":"Ende"}}
        """;

    private readonly string program = Directory.CreateTempSubdirectory("quon-").FullName;

    public void Dispose() => Directory.Delete(program, recursive: true);

    [Theory]
    [InlineData(null, "German", "Checking", "de")]
    [InlineData(null, "Danish", "Checking", "en")]
    [InlineData("fr", "German", "Vérification", "fr")]
    [InlineData("xx", "German", "Checking", "xx")]
    [InlineData("de", "German", "CHECK_VERSION", "de")]
    public void The_saved_language_is_used_and_the_first_start_saves_the_regional_default(string? saved, string device, string text, string savedThen)
    {
        using HeadlessHost host = Start(Table, device);
        if (saved != null)
            Preferences.SetText("LanguageSetting", saved);
        Assert.Equal("CHECK_VERSION", SystemLangMrg.GetSystemLang(SystemLangType.CHECK_VERSION));
        SystemLangMrg.SetDefaultLang(SystemLangMrg.GetSaveLang());
        Assert.Equal(text, SystemLangMrg.GetSystemLang(SystemLangType.CHECK_VERSION));
        Assert.Equal(savedThen, Preferences.GetText("LanguageSetting"));
    }

    [Fact]
    public void Error_codes_have_texts_of_their_own()
    {
        using HeadlessHost host = Start(Table);
        SystemLangMrg.SetDefaultLang("");
        Assert.Equal(["five", "no network", "system_errorcode0"], new[] { 5, -22513, 0 }.Select(SystemLangMrg.GetSystemLang));
    }

    [Fact]
    public void A_broken_table_shows_keys()
    {
        using HeadlessHost host = Start("no table");
        SystemLangMrg.SetDefaultLang("en");
        Assert.Equal("Exit", SystemLangMrg.GetSystemLang(SystemLangType.Exit));
        Assert.Equal(LogKind.Warning, Assert.Single(host.Entries).Kind);
    }

    [Fact]
    public void A_download_shows_its_speed_from_its_first_second_on()
    {
        using HeadlessHost host = Start("""{"en":{"DownProgress":"{4}/s"}}""");
        SystemLangMrg.SetDefaultLang("en");
        var scene = new LaunchScene();
        using DownloaderManager downloader = DownloaderManager.Create(1);
        downloader.downloadSpeed = 2048;
        scene.Update.RegisterDownLoaderMgr(downloader);
        host.Step(1.5f);
        scene.Update.SetDownLoadInfo();
        Assert.Equal("2KB/s", scene.Screen.m_Tips!.Text);
    }

    private HeadlessHost Start(string table, string? language = null)
    {
        Directory.CreateDirectory(program + "/resources");
        File.WriteAllText(program + "/resources/texts.json", table);
        var host = new HeadlessHost(new HostSettings { Program = program, Language = language });
        var holder = new SceneObject("Texts") { Active = false };
        holder.Add<SystemLangMrg>().m_LangAsset = BuiltIn.Load<TextAsset>("texts");
        holder.Active = true;
        return host;
    }
}
