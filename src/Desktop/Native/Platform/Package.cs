using System.Text.Json.Nodes;
using Engine.Application;
using KXSDK;

namespace Desktop.Native;

/// <summary>This installation's package identity (game, environment, region, channel), read from the settings.</summary>
internal static class Package
{
    /// <summary>The build number, which increases with every release.</summary>
    public static int VersionCode => NumberOf("App.VersionCode", 1);

    private static int GameId => NumberOf("Sdk.GameId", 1);

    private static KXEnv Env => Enum.TryParse(Settings.Text("Sdk.Env"), ignoreCase: true, out KXEnv env) ? env : KXEnv.PRODUCTION;

    private static string Region => Settings.Text("Sdk.Region");

    private static string Channel => Settings.Text("Sdk.Channel", "default");

    private static string PackageId => Settings.Text("Sdk.PackageId");

    public static JsonObject Info() => new()
    {
        ["gameId"] = GameId,
        ["env"] = (int)Env,
        ["region"] = Region,
        ["channel"] = Channel,
        ["pkgId"] = PackageId,
    };

    public static JsonObject Attributes() => new()
    {
        ["env"] = Env.ToString(),
        ["gameId"] = GameId.ToString(),
        ["region"] = Region,
        ["channel"] = Channel,
        ["pkgId"] = PackageId,
        ["keepGuest"] = true,
        ["userProtocol"] = Settings.Text("Sdk.UserProtocol"),
        ["privacyPolicy"] = Settings.Text("Sdk.PrivacyPolicy"),
    };

    /// <summary>The base attributes attached to every analytics report.</summary>
    public static JsonObject DeviceAttributes() => new()
    {
        ["kx_device_id"] = Device.Id,
        ["packageName"] = App.Identifier,
        ["appVersion"] = App.Version,
        ["platform"] = App.Platform.ToString(),
    };

    private static int NumberOf(string setting, int fallback) => int.TryParse(Settings.Text(setting), out int number) ? number : fallback;
}
