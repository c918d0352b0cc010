namespace Outpost;

/// <summary>One player's connection to the chat gateway.</summary>
internal interface IChatSession
{
    /// <summary>Connects. Both callbacks run on the main thread; <paramref name="stateChanged"/> gets the online state and a status text.</summary>
    void Connect(string userId, Action<byte[]> received, Action<bool, string> stateChanged);

    void Send(byte[] frame);

    void Leave();
}
