namespace BrennAsset;

/// <summary>Knows what came with the application.</summary>
public interface IQueryServices
{
    bool QueryStreamingAssets(string fileName, string packageName);
}
