namespace Plugins.ORVKPictureSDK;

/// <summary>An uploaded file and where to download it.</summary>
public class OvUploadFileModel
{
    public string? filename;
    public string? url;
}
