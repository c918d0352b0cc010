namespace Plugins.ORVKCommonDataSDK;

/// <summary>Describes the message to show for a service error code.</summary>
[Serializable]
public sealed class ErrCodeTip
{
    /// <summary>The localization key of the message.</summary>
    public string? dialogId;

    /// <summary>1 shows the message; any other value shows nothing.</summary>
    public int tipType;
}
