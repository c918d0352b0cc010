namespace Outpost;

/// <summary>A player's way to the gateway.</summary>
internal interface IChatSession
{
    /// <summary>Connects; the first action gets every frame that comes, the second one news of the connection.</summary>
    void Connect(string userId, Action<byte[]> take, Action<string> tell);

    void Send(byte[] frame);

    void Leave();
}
