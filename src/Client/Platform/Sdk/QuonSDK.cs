using System.Text.Json;
using Engine.Application;
using KXSDK.Common;
using KXSDK.Interface;
using KXSDK.Internal;

namespace KXSDK;

/// <summary>The entry point of the platform SDK. Most operations are extension methods in the KXSDK.Interface namespace.</summary>
public class QuonSDK
{
    private static readonly Lock creation = new();
    private static volatile QuonSDK? current;

    private KXPackageInfo? packageInfo;

    static QuonSDK() => App.Ended += static () => current = null;

    private QuonSDK() { }

    /// <summary>The singleton. The first access creates the native bridge and a scene object, so make it on the main thread.</summary>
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
                    // Create the bridge first, so that no thread sees an instance without one.
                    KXInternal.InstantiationPlatform();
                    current = new QuonSDK();
                }

                return current;
            }
        }
    }

    public static string Version() => KXVersion.KXSDK;

    /// <summary>Initialises the SDK. The handler is invoked later on the main thread, once for each init callback from the native side.</summary>
    public void Init(Action<KXResult>? handler)
    {
        this.TraceEvent(KXReportType.BI, "kx_stage_init_start", []);
        KXInternal.Init(handler);
    }

    /// <summary>Returns the package info, or null if the native side has none. It is cached once it has a non-zero game id.</summary>
    public KXPackageInfo? GetPackageInfo()
    {
        if (packageInfo is null or { gameId: 0 })
            packageInfo = ReadPackageInfo(KXInternal.Platform.GetPackageInfo());
        return packageInfo;
    }

    public void EnterGame(KXPlayer player) => KXInternal.Platform.EnterGame(player);

    public void UpdatePlayerInfo(KXPlayer player) => KXInternal.Platform.UpdatePlayerInfo(player);

    public void AddExitHandler(Action<KXResult>? handler) => KXInternal.ExitHandler = handler;

    /// <summary>Asks the native SDK to exit the game. The result goes to the exit handler.</summary>
    public void Exit() => KXInternal.Platform.Exit();

    public Dictionary<string, string?> GetSdkPluginVersions() => KXInternal.GetSdkPluginVersions();

    public void UpdateSDKLanguage(string language) => KXInternal.Platform.UpdateSDKLanguage(language);

    private static KXPackageInfo? ReadPackageInfo(string? text)
    {
        try
        {
            return Json.ReadReceived<KXPackageInfo>(text, JsonStyle.Members);
        }
        catch (JsonException e)
        {
            Log.Warning($"The native side's package information can't be read: {e.Message}");
            return null;
        }
    }
}
