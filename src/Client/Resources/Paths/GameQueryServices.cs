using BrennAsset;

namespace varn;

/// <summary>Looks for a package's files in the application's own package.</summary>
public class GameQueryServices : IQueryServices
{
    public bool QueryStreamingAssets(string fileName, string packageName) => StreamingAssetsHelper.FileExists($"{packageName}/{fileName}");
}
