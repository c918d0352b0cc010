using System.Globalization;
using Engine.Application;

namespace KXSDK.Common;

/// <summary>Values that the SDK persists in the preferences.</summary>
public static class KXSavedPrefs
{
    private const string DeviceKey = "KX_DEVICE_UUID";
    private const string InstallKey = "KX_INSTALL_TS";

    /// <summary>Returns the device's UUID, generating it on first use.</summary>
    public static string GetDeviceUUID() => Preferences.GetText(DeviceKey) is { Length: > 0 } id ? id : RefreshDeviceUUID();

    /// <summary>Generates and stores a new device UUID.</summary>
    public static string RefreshDeviceUUID()
    {
        string id = Guid.NewGuid().ToString();
        Preferences.SetText(DeviceKey, id);
        return id;
    }

    /// <summary>Returns the install time in Unix milliseconds, recorded on the first call; 0 if the stored value is corrupt.</summary>
    public static long GetAppInstallTs()
    {
        if (Preferences.GetText(InstallKey).Length == 0)
            Preferences.SetText(InstallKey, KXUtils.GetTimeStampNow().ToString(CultureInfo.InvariantCulture));
        return long.TryParse(Preferences.GetText(InstallKey), CultureInfo.InvariantCulture, out long time) ? time : 0;
    }
}
