/*
 * Copies the "base" object of the native configuration JSON into static properties. The init
 * callback wrapper in KXInternal.Init calls InitConfig before the game's handler, so that handler
 * already sees the values. Apply takes members one by one, and a missing or unusable one leaves
 * its property as it was. When the app ends, everything is cleared, and the next InitConfig reads
 * again.
 */
using System.Globalization;
using Engine.Application;
using Engine.Native;
using KXSDK.Common;

namespace KXSDK.Internal;

/// <summary>The SDK's configuration, read once from the native side.</summary>
public static class KXConfig
{
    private static bool isRead;

    static KXConfig() => App.Ended += static () =>
    {
        isRead = false;
        KeepGuest = false;
        Env = default;
        GameId = 0;
        Region = null;
        Channel = null;
        PkgId = null;
        UserProtocol = null;
        PrivacyPolicy = null;
    };

    public static int GameId { get; private set; }

    internal static KXEnv Env { get; private set; }
    internal static bool KeepGuest { get; private set; }
    internal static string? Region { get; private set; }
    internal static string? Channel { get; private set; }
    internal static string? PkgId { get; private set; }
    internal static string? UserProtocol { get; private set; }
    internal static string? PrivacyPolicy { get; private set; }

    /// <summary>Reads the configuration on the first call. Errors are logged, not thrown, so that the game's init handler still runs.</summary>
    public static void InitConfig()
    {
        if (isRead)
            return;
        // Set before the read, so a failed read isn't repeated until App.Ended clears the flag.
        isRead = true;
        try
        {
            // KXInternal.Platform must exist by now. Invalid JSON, or a "base" that isn't an
            // object, applies nothing.
            if (KXJson.ReadObject(KXInternal.Platform.ConfigAttrs())?.GetValueOrDefault("base") is Dictionary<string, object?> values)
                Apply(values);
        }
        catch (NativeException e)
        {
            Log.Exception(e);
        }
    }

    public static string ToJsonString() => KXJson.Write(new Dictionary<string, object?>
    {
        ["env"] = Env,
        ["gameId"] = GameId,
        ["keepGuest"] = KeepGuest,
        ["channel"] = Channel,
        ["region"] = Region,
        ["pkgId"] = PkgId,
        ["privacyPolicy"] = PrivacyPolicy,
        ["userProtocol"] = UserProtocol,
    });

    private static void Apply(Dictionary<string, object?> values)
    {
        Region = TextOf("region") ?? Region;
        Channel = TextOf("channel") ?? Channel;
        PkgId = TextOf("pkgId") ?? PkgId;
        UserProtocol = TextOf("userProtocol") ?? UserProtocol;
        PrivacyPolicy = TextOf("privacyPolicy") ?? PrivacyPolicy;
        // Accepts a name or a number, since TextOf turns a JSON 1 into "1".
        if (Enum.TryParse(TextOf("env"), out KXEnv env))
            Env = env;
        else
            WarnInvalid("env");
        if (int.TryParse(TextOf("gameId"), CultureInfo.InvariantCulture, out int gameId))
            GameId = gameId;
        else
            WarnInvalid("gameId");
        // Only a JSON boolean counts; the string "true" is rejected with a warning.
        if (values.GetValueOrDefault("keepGuest") is bool keepGuest)
            KeepGuest = keepGuest;
        else
            WarnInvalid("keepGuest");

        string? TextOf(string name) => KXJson.Text(values.GetValueOrDefault(name));

        void WarnInvalid(string name)
        {
            // An absent or null member is silent; only a present, unusable value is logged.
            if (TextOf(name) is { } text)
                Log.Warning($"Invalid {name} \"{text}\" in the SDK configuration; keeping the previous value.");
        }
    }
}
