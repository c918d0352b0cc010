namespace Plugins.ORVKStageWebSocketSDK;

/// <summary>The reply to a login.</summary>
[Serializable]
public class LoginRes
{
    public string? uid;
    public string? clientId;

    public LoginRes()
    {
    }

    public LoginRes(string? uid, string? clientId)
    {
        this.uid = uid;
        this.clientId = clientId;
    }
}
