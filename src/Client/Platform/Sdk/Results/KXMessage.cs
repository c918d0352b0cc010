/*
 * Supplies texts for five of the codes in KXCode under the same names, such as Init_Miss for
 * 10003.
 */
namespace KXSDK.Common;

/// <summary>The messages of common results.</summary>
public static class KXMessage
{
    public const string Success = "Success";
    public const string NET_Error = "Net error";
    public const string Init_Miss = "Missing init SDK";
    public const string Editor_Disable = "Editor disable";
    public const string Unknown = "Unknown error";
}
