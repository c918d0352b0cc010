namespace Plugins.ORVKStageMailSDK;

/// <summary>The bits of <see cref="ORVKMailData.sf"/>.</summary>
public static class ORVKMailFlag
{
    /// <summary>The service sent the content as Base64 of a gzip stream.</summary>
    public const byte ORVKMailFlag_ServerGzip = 1;

    /// <summary>The mail is the sender's own copy.</summary>
    public const byte ORVKMailFlag_SendBoxMail = 2;
}
