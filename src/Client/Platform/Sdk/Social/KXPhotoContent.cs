/*
 * Carries an image path and caption, marked by its fixed Type "photo".
 */
using KXSDK.Common;

namespace KXSDK;

/// <summary>An image to share.</summary>
public class KXPhotoContent : KVObject
{
    public string Type => "photo";
    public string? Caption { get; set; }
    public string? ImagePath { get; set; }
}
