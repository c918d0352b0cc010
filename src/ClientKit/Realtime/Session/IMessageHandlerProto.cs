namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>Takes binary frames.</summary>
public interface IMessageHandlerProto
{
    void OnProtoMessage(byte[] proData);
}
