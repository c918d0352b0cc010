using System.Text.Json;
using Engine.Application;
using KXSDK.Common;
using KXSDK.Interface;
using KXSDK.Internal;

namespace KXSDK;

/// <summary>The door to the platform SDK. Its groups of operations are extensions of this object.</summary>
public class QuonSDK
{
    private static readonly Lock creation = new();
    private static volatile QuonSDK? current;

    private KXPackageInfo? packageInfo;

    static QuonSDK() => App.Ended += static () => current = null;

    private QuonSDK() { }

    /// <summary>The SDK. The first use connects it with the native side.</summary>
    public static QuonSDK Instance
    {
        get
        {
            if (current is { } present)
                return present;
            lock (creation)
            {
                if (current == null)
                {
                    // Nobody may meet an SDK without its native side.
                    KXInternal.InstantiationPlatform();
                    current = new QuonSDK();
                }

                return current;
            }
        }
    }

    public static string Version() => KXVersion.KXSDK;

    /// <summary>Starts the SDK. The handler is called later, once for each answer of the native side.</summary>
    public void Init(Action<KXResult>? handler)
    {
        this.TraceEvent(KXReportType.BI, "kx_stage_init_start", []);
        KXInternal.Init(handler);
    }

    /// <summary>Asks until there is a game id. Null when the native side has no record.</summary>
    public KXPackageInfo? GetPackageInfo()
    {
        if (packageInfo is null or { gameId: 0 })
            packageInfo = ReadPackageInfo(KXInternal.Platform.GetPackageInfo());
        return packageInfo;
    }

    public void EnterGame(KXPlayer player) => KXInternal.Platform.EnterGame(player);

    public void UpdatePlayerInfo(KXPlayer player) => KXInternal.Platform.UpdatePlayerInfo(player);

    public void AddExitHandler(Action<KXResult>? handler) => KXInternal.ExitHandler = handler;

    /// <summary>The answer goes to the exit handler.</summary>
    public void Exit() => KXInternal.Platform.Exit();

    public Dictionary<string, string?> GetSdkPluginVersions() => KXInternal.GetSdkPluginVersions();

    public void UpdateSDKLanguage(string language) => KXInternal.Platform.UpdateSDKLanguage(language);

    private static KXPackageInfo? ReadPackageInfo(string? text)
    {
        try
        {
            return Json.Read<KXPackageInfo>(text ?? "", JsonStyle.Members);
        }
        catch (JsonException e)
        {
            Log.Warning($"The native side's package information can't be read: {e.Message}");
            return null;
        }
    }
}
