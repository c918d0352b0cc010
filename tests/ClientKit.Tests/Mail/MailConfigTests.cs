/*
 * Checks how the mail configuration is read, which defaults replace it and where values are saved
 * per user. Parse hands JSON to the static ConfigManager and returns the configuration that is
 * then in force, while the headless host supplies the fallback secret, the preferences, the
 * folders and the log entries that the tests inspect. xUnit creates the class anew for each case,
 * so each one runs on its own host.
 */
using Engine.Application;
using Engine.Hosting;
using Plugins.ORVKStageMailSDK;

namespace ClientKit.Tests.Mail;

public sealed class MailConfigTests : IDisposable
{
    private readonly HeadlessHost host = new(new HostSettings { Values = new Dictionary<string, string> { ["Kit.ApiSecret"] = "fallback" } });

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Fractions are cut towards zero (-1.9 gives -1), a comma groups thousands, and 99999999999
    /// stops at 2147483647. A null leaves the default of 3600000 ms, one hour.
    /// </summary>
    [Theory]
    [InlineData("20240101", 20240101)]
    [InlineData("\"1.9\"", 1)]
    [InlineData("-1.9", -1)]
    [InlineData("\"1,500\"", 1500)]
    [InlineData("2e3", 2000)]
    [InlineData("99999999999", int.MaxValue)]
    [InlineData("\"\"", 3_600_000)]
    [InlineData("null", 3_600_000)]
    public void Numbers_are_truncated_and_clamped_to_32_bits(string json, long expected) =>
        Assert.Equal(expected, Parse($$"""{"pullMillisecondOnReconnect":{{json}}}""").pullMillisecondOnReconnect);

    [Fact]
    public void Each_key_fills_its_own_field_and_the_games_fields_are_never_read()
    {
        // Each non-string field gets its own number, its index plus 100, so two swapped fields
        // would be noticed. The last three of the 18 stay 0 although the JSON offers them 115 to
        // 117.
        string[] keys = [.. typeof(MailConfig).GetFields().Where(field => field.FieldType != typeof(string)).Select(field => field.Name)];
        string numbers = string.Join(',', keys.Select((key, i) => $"\"{key}\":{i + 100}"));
        MailConfig config = Parse($$"""{"serverApiUrl":"http:\/\/host","serverApiSecret":"remote","biSwitch":1,{{numbers}}}""");

        Assert.Equal([.. Enumerable.Range(100, 14).Select(i => (long)i), 1, 0, 0, 0],
            keys.Select(key => Convert.ToInt64(typeof(MailConfig).GetField(key)!.GetValue(config))));
        Assert.Equal(("http://host", "remote"), (config.getServerApiUrl(), config.GetServerApiSecret()));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("no JSON")]
    [InlineData("""{"serverApiSecret":"remote","pullAllSwitch":1,"cdnContent":"yes"}""")]
    [InlineData("""{"serverApiSecret":"remote","pullAllSwitch":"NaN"}""")]
    public void An_unreadable_configuration_resets_everything_to_the_defaults(string? json)
    {
        // Loading good values first tells a reset from a field that was never set. In the last two
        // cases one bad value also discards the readable secret "remote", so the result is
        // "fallback".
        Parse("""{"serverApiSecret":"earlier","pullAllSwitch":1}""");
        MailConfig config = Parse(json);
        Assert.Equal(("fallback", 0), (config.GetServerApiSecret(), config.pullAllSwitch));
        Assert.Contains(host.Entries, entry => entry.Kind == LogKind.Error);
    }

    /// <summary>
    /// One text lacks the closing quote of the URL, the other nests the secret in an object. An
    /// error line that quoted the input or the misread value would reveal it.
    /// </summary>
    [Theory]
    [InlineData("""{"serverApiUrl":"http://x,"serverApiSecret":"abc123"}""")]
    [InlineData("""{"serverApiUrl":{"serverApiSecret":"abc123"}}""")]
    public void The_secret_of_a_damaged_configuration_stays_out_of_the_log(string json)
    {
        Parse(json);
        Assert.DoesNotContain(host.Entries, entry => entry.Text.Contains("abc123"));
    }

    /// <summary>
    /// Type 7 is unknown: it still gets a usable URL, but with an error in the log.
    /// </summary>
    [Theory]
    [InlineData(3, "https://kit.quon.example", false)]
    [InlineData(7, "https://dev.kit.quon.example", true)]
    public void The_default_url_follows_the_server_type(int serverType, string url, bool logsError)
    {
        MailController.getInstance().serverType = serverType;
        Assert.Equal(url, ConfigManager.getConfig().getServerApiUrl());
        Assert.Equal(logsError, host.Entries.Any(entry => entry.Text.EndsWith("serverType not found! serverType = 7")));
    }

    [Fact]
    public void Saved_values_and_folders_are_kept_per_user()
    {
        ConfigManager.getPersistence("1").setLocalDBVersion(5);
        ConfigManager.getPersistence("1").putPullAllVersion(6);
        ConfigManager.getPersistence("").putUpLoadVersion(7);

        // The user id is part of the key, and an empty id shares the "unknownUsers" prefix. User 2
        // has saved nothing and reads 0.
        string[] keys = ["1s.local_DataBase_version", "1s.pull_all_mail_version", "unknownUsers.UpLoadVersion"];
        Assert.Equal([5, 6, 7], keys.Select(key => Preferences.GetInt(key)));
        Assert.Equal((5, 0), (ConfigManager.getPersistence("1").getLocalDBVersion(), ConfigManager.getPersistence("2").getLocalDBVersion()));
        // The id "../x" must not lead out of the persistent folder: its cache folder still lies
        // directly inside.
        Assert.Equal(Path.GetFullPath(Folders.Persistent), Directory.GetParent(ConfigManager.getPersistence("../x").getUserCacheDir())!.FullName);
    }

    /// <summary>
    /// 1048576 is 1024 × 1024; the limit itself already goes to a file, one less does not.
    /// </summary>
    [Fact]
    public void Contents_go_to_files_from_one_mebibyte() =>
        Assert.Equal((false, true), (ConfigManager.CheckMailContentToFile(1048575), ConfigManager.CheckMailContentToFile(1048576)));

    private static MailConfig Parse(string? json)
    {
        ConfigManager.ParseMailConfig(json);
        return ConfigManager.getConfig();
    }
}
