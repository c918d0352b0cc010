using Engine.Hosting;
using Engine.Scene;

namespace Client.Tests.Platform;

/// <summary>A host with a recording native SDK.</summary>
public abstract class SdkFixture : IDisposable
{
    protected HeadlessHost Host { get; } = new();

    protected NativeRecorder Sdk { get; } = NativeRecorder.Register<INativeSdk>("com.quon.sdk.stage.StageBridge");

    public virtual void Dispose() => Host.Dispose();

    /// <summary>Sends a callback as the native side would, and steps one frame to deliver it.</summary>
    protected void Answer(string method, string text)
    {
        Messages.Send("KXSDKCallback", method, text);
        Host.Step();
    }
}
