using Client.Tests.Platform;
using Desktop.Native;

namespace Desktop.Tests.Native;

public sealed class NativeClassTests
{
    /// <summary>The client calls these methods by name, so the compiler doesn't tell when one is missing.</summary>
    [Theory]
    [InlineData(typeof(INativeSdk), typeof(PlatformSdk))]
    [InlineData(typeof(INativeTools), typeof(DeviceTools))]
    [InlineData(typeof(INativePlugin), typeof(DevicePlugin))]
    public void A_desktop_class_has_the_methods_of_the_phone_s(Type phone, Type desktop) =>
        Assert.Empty(phone.GetMethods().Select(method => method.ToString()).Except(desktop.GetMethods().Select(method => method.ToString())));
}
