namespace QUONNetwork;

/// <summary>The state of the game connection.</summary>
public enum NetState
{
    NS_Null = 0,
    /// <summary>Connecting.</summary>
    State_Initialized = 1,
    State_Connected = 2,
    State_ConnectFailed = 4,
    State_DisconTimeout = 8,
    /// <summary>The server closed the connection.</summary>
    State_DisconRecvErr1 = 16,
    /// <summary>Receiving failed.</summary>
    State_DisconRecvErr2 = 32,
    State_DisconSendErr1 = 64,
    State_DisconSendErr2 = 128,
    State_ClientClose = 256,
    State_Client_GM = 512,
    /// <summary>Reserved for game code; the connection never sets it.</summary>
    State_Disonnected = 1024,
}
