using Engine.Native;

namespace Desktop.Native;

/// <summary>The desktop's own classes that stand where the client expects a phone's.</summary>
internal static class NativeClasses
{
    /// <summary>Makes them known by the names that the client calls.</summary>
    public static void Register()
    {
        NativeSide.Register(PlatformSdk.ClassName, static () => new PlatformSdk());
        NativeSide.Register(DevicePlugin.ClassName, static () => new DevicePlugin());
        NativeSide.Register(DeviceTools.ClassName, static () => new DeviceTools());
        NativeSide.Register(MissingSdk.ChatClassName, static () => new MissingSdk());
        NativeSide.Register(MissingSdk.PictureClassName, static () => new MissingSdk());
        NativeSide.Register(ProgramActivity.ClassName, static () => new ProgramActivity());
        NativeSide.Register(ProgramActivity.SettingsClassName, static () => new ProgramActivity());
        NativeSide.Activity = NativeSide.Create(ProgramActivity.ClassName);
        NativeSide.Register(FoundationSdk.ClassName, static () => new FoundationSdk());
        NativeSide.Register(CommonWsManager.ClassName, static () => new CommonWsManager());
    }
}
