namespace BrennAsset;

/// <summary>Reads the hash file of a cached manifest.</summary>
public sealed class QueryCachePackageHashOperation(string packageName, string packageVersion) : PackageOperation
{
    private ESteps steps;

    private enum ESteps
    {
        None,
        LoadCachePackageHashFile,
        Done,
    }

    public string PackageHash { get; private set; } = "";

    protected override void Begin() => steps = ESteps.LoadCachePackageHashFile;

    protected override void Step()
    {
        if (steps != ESteps.LoadCachePackageHashFile)
            return;
        steps = ESteps.Done;
        string path = PersistentHelper.GetCachePackageHashFilePath(packageName, packageVersion);
        if (!File.Exists(path))
        {
            Fail($"Cache package hash file not found : {path}");
            return;
        }

        PackageHash = FileUtility.ReadAllText(path);
        if (PackageHash.Length == 0)
            Fail("Cache package hash file content is empty !");
        else
            Succeed();
    }
}
