using Engine.Native;

namespace Desktop.Native;

/// <summary>The desktop implementations of the native classes that the client expects on a phone.</summary>
internal static class NativeClasses
{
    /// <summary>Registers each implementation under the class name that the client uses.</summary>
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
