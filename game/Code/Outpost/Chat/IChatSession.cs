namespace Outpost;

/// <summary>A player's way to the gateway.</summary>
internal interface IChatSession
{
    /// <summary>Connects. Both callbacks come on the main thread; <paramref name="stateChanged"/> gets whether the session is online, and a text for the player.</summary>
    void Connect(string userId, Action<byte[]> received, Action<bool, string> stateChanged);

    void Send(byte[] frame);

    void Leave();
}
