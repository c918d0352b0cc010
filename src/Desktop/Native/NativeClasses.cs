using Engine.Native;

namespace Desktop.Native;

/// <summary>The desktop's own classes that stand where the client expects a phone's.</summary>
internal static class NativeClasses
{
    /// <summary>Makes them known by the names that the client calls.</summary>
    public static void Register()
    {
        NativeSide.Register(FoundationSdk.ClassName, static () => new FoundationSdk());
        NativeSide.Register(CommonWsManager.ClassName, static () => new CommonWsManager());
    }
}
