namespace BrennAsset;

/// <summary>Checks whether a file shipped with the application.</summary>
public interface IQueryServices
{
    bool QueryStreamingAssets(string fileName, string packageName);
}
