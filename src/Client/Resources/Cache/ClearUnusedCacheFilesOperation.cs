namespace BrennAsset;

/// <summary>Deletes the cached files that a package's active manifest doesn't list.</summary>
public sealed class ClearUnusedCacheFilesOperation(ResourcePackage package) : PackageOperation
{
    private ESteps steps;
    private List<string> unusedCacheGUIDs = [];
    private int unusedFileTotalCount;

    private enum ESteps
    {
        None,
        GetUnusedCacheFiles,
        ClearUnusedCacheFiles,
        Done,
    }

    protected override void Begin() => steps = ESteps.GetUnusedCacheFiles;

    protected override void Step()
    {
        if (steps == ESteps.GetUnusedCacheFiles)
        {
            unusedCacheGUIDs = CacheSystem.GetUnusedCacheGUIDs(package);
            unusedFileTotalCount = unusedCacheGUIDs.Count;
            steps = ESteps.ClearUnusedCacheFiles;
        }

        if (steps != ESteps.ClearUnusedCacheFiles)
            return;
        for (int i = unusedCacheGUIDs.Count - 1; i >= 0; i--)
        {
            CacheSystem.DiscardFile(package.PackageName, unusedCacheGUIDs[i]);
            unusedCacheGUIDs.RemoveAt(i);
            if (OperationSystem.IsBusy)
                break;
        }

        Progress = unusedFileTotalCount == 0 ? 1 : 1 - (float)unusedCacheGUIDs.Count / unusedFileTotalCount;
        if (unusedCacheGUIDs.Count > 0)
            return;
        steps = ESteps.Done;
        Succeed();
    }
}
