/*
 * Carries a link and quote, marked by its fixed Type "link".
 */
using KXSDK.Common;

namespace KXSDK;

/// <summary>A link to share.</summary>
public class KXLinkContent : KVObject
{
    public string Type => "link";
    public string? LinkUrl { get; set; }
    public string? Quote { get; set; }
}
