namespace Plugins.ORVKCommonDataSDK;

/// <summary>What is shown for an error code of the services.</summary>
[Serializable]
public sealed class ErrCodeTip
{
    /// <summary>The key of the text.</summary>
    public string? dialogId;

    /// <summary>1 shows the text; anything else shows nothing.</summary>
    public int tipType;
}
