using System.Globalization;
using Engine.Application;

namespace KXSDK.Common;

/// <summary>What the SDK remembers between two starts.</summary>
public static class KXSavedPrefs
{
    private const string DeviceKey = "KX_DEVICE_UUID";
    private const string InstallKey = "KX_INSTALL_TS";

    /// <summary>The device's id, made on first use.</summary>
    public static string GetDeviceUUID() => Preferences.GetText(DeviceKey) is { Length: > 0 } id ? id : RefreshDeviceUUID();

    /// <summary>Gives the device a new id.</summary>
    public static string RefreshDeviceUUID()
    {
        string id = Guid.NewGuid().ToString();
        Preferences.SetText(DeviceKey, id);
        return id;
    }

    /// <summary>When the program ran first, in milliseconds since 1970; 0 when that can't be read.</summary>
    public static long GetAppInstallTs()
    {
        if (Preferences.GetText(InstallKey).Length == 0)
            Preferences.SetText(InstallKey, KXUtils.GetTimeStampNow().ToString(CultureInfo.InvariantCulture));
        return long.TryParse(Preferences.GetText(InstallKey), CultureInfo.InvariantCulture, out long time) ? time : 0;
    }
}
