using BrennAsset;

namespace varn;

/// <summary>Looks for a package's files among those that shipped with the application.</summary>
public class GameQueryServices : IQueryServices
{
    public bool QueryStreamingAssets(string fileName, string packageName) => StreamingAssetsHelper.FileExists($"{packageName}/{fileName}");
}
