using Engine.Application;

public static class DeviceUtils
{
    /// <summary>Overrides the device id when not empty. Start-up sets it to the analytics id.</summary>
    public static string DeviceInfoIdentifier = "";

    static DeviceUtils() => App.Ended += static () => DeviceInfoIdentifier = "";

    public static string GetDeviceInfo() => string.IsNullOrEmpty(DeviceInfoIdentifier) ? Device.Id : DeviceInfoIdentifier;
}
