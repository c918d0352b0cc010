using BrennAsset;
using Engine.Application;
using KXSDK;
using KXSDK.Interface;

/// <summary>The device's hardware and system data, and its identity for analytics.</summary>
public static class DeviceInfo
{
    private const int Unread = -1;

    private static eScreenDirection screenDirection = eScreenDirection.Horizontal;
    private static int frequency, processors, graphicsMemory, systemMemory, shaderLevel;
    private static string bI_DeviceId = "", bI_PackageName = "", bI_AppVersion = "", bI_Platform = "";

    static DeviceInfo()
    {
        Reset();
        App.Ended += Reset;
    }

    public enum eScreenDirection
    {
        Horizontal = 0,
        Vertical = 1,
    }

    public static eScreenDirection ScreenDirection => screenDirection;
    public static string operatingSystem => Device.SystemText;
    public static string processorType => Device.ProcessorKind;
    public static string graphicsDeviceName => Device.GraphicsName;
    public static string deviceType => Device.Kind;
    public static string deviceModel => Device.Model;
    public static string generation => Device.Model;
    public static int internetReachability => (int)Device.Reachability;

    public static int processorFrequency => frequency != Unread ? frequency : frequency = Device.ProcessorMegahertz;
    public static int processorCount => processors != Unread ? processors : processors = Device.ProcessorCount;
    public static int graphicsMemorySize => graphicsMemory != Unread ? graphicsMemory : graphicsMemory = Device.GraphicsMegabytes;
    public static int systemMemorySize => systemMemory != Unread ? systemMemory : systemMemory = Device.MemoryMegabytes;
    public static int graphicsShaderLevel => shaderLevel != Unread ? shaderLevel : shaderLevel = Device.ShaderLevel;

    public static string resolution => $"{Screen.Width}_{Screen.Height}";

    public static string BI_DeviceId => bI_DeviceId;
    public static string BI_PackageName => bI_PackageName;
    public static string BI_AppVersion => bI_AppVersion;
    public static string BI_Platform => bI_Platform;

    public static string GetSystemInfo() => $"{deviceModel}###{internetReachability}###{operatingSystem}###{resolution}";

    public static string GetDeviceIdentifier() => Device.Id;

    /// <summary>Reads the analytics identity from the platform SDK and makes its device ID that of the whole client.</summary>
    public static void InitBIDeviceInfo()
    {
        Dictionary<string, object?>? attributes = QuonSDK.Instance.GetReportBaseAttributes(KXReportType.BI);
        bI_DeviceId = ReadAttribute("kx_device_id", bI_DeviceId, Device.Id);
        bI_PackageName = ReadAttribute("packageName", bI_PackageName, App.Identifier);
        bI_AppVersion = ReadAttribute("appVersion", bI_AppVersion, App.Version);
        bI_Platform = ReadAttribute("platform", bI_Platform, BrennAssetDefine.GetPlatformName());
        DeviceUtils.DeviceInfoIdentifier = bI_DeviceId;

        string ReadAttribute(string key, string before, string missing)
        {
            string text = attributes != null && attributes.TryGetValue(key, out object? value) ? value?.ToString() ?? "" : before;
            return text.Length > 0 ? text : missing;
        }
    }

    private static void Reset()
    {
        frequency = processors = graphicsMemory = systemMemory = shaderLevel = Unread;
        bI_DeviceId = bI_PackageName = bI_AppVersion = bI_Platform = "";
    }
}
