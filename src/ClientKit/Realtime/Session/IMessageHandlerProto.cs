namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Receives binary frames on the main thread. All handlers get the same array, so don't modify it.</summary>
public interface IMessageHandlerProto
{
    void OnProtoMessage(byte[] proData);
}
