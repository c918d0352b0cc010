namespace BrennAsset;

/// <summary>The recorded assets and bundles, each with the tags it was recorded under.</summary>
public class LazyResRecordData
{
    public List<LazyPathTagInfo> assetPaths = [];
    public List<LazyPathTagInfo> bundlePaths = [];
}

/// <summary>An asset's path or a bundle's name, and its tags.</summary>
public class LazyPathTagInfo
{
    public string path = "";
    public List<string> tagList = [];
}
