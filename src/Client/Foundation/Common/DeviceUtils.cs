using Engine.Application;

public static class DeviceUtils
{
    /// <summary>Takes the place of the device's own identifier. The start-up puts the analytics id here.</summary>
    public static string DeviceInfoIdentifier = "";

    static DeviceUtils() => App.Ended += static () => DeviceInfoIdentifier = "";

    public static string GetDeviceInfo() => string.IsNullOrEmpty(DeviceInfoIdentifier) ? Device.Id : DeviceInfoIdentifier;
}
