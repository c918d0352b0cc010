namespace Plugins.ORVKStageMailSDK;

/// <summary>A listener of <see cref="CustomEventManager"/>. Called on the main thread.</summary>
public interface IEventHandler
{
    void OnEvent(string type, object? data);
}
