namespace BrennAsset;

public class DebugPackageData
{
    public string PackageName = "";
    public List<DebugProviderInfo> ProviderInfos = new(1000);
}
