namespace BrennAsset;

/// <summary>Deletes the cached files that a package's present version does not need.</summary>
public sealed class ClearUnusedCacheFilesOperation(ResourcePackage package) : PackageOperation
{
    private ESteps _steps;
    private List<string> _unusedCacheGUIDs = [];
    private int _unusedFileTotalCount;

    private enum ESteps
    {
        None,
        GetUnusedCacheFiles,
        ClearUnusedCacheFiles,
        Done,
    }

    protected override void Begin() => _steps = ESteps.GetUnusedCacheFiles;

    protected override void Step()
    {
        if (_steps == ESteps.GetUnusedCacheFiles)
        {
            _unusedCacheGUIDs = CacheSystem.GetUnusedCacheGUIDs(package);
            _unusedFileTotalCount = _unusedCacheGUIDs.Count;
            _steps = ESteps.ClearUnusedCacheFiles;
        }

        if (_steps != ESteps.ClearUnusedCacheFiles)
            return;
        for (int i = _unusedCacheGUIDs.Count - 1; i >= 0; i--)
        {
            CacheSystem.DiscardFile(package.PackageName, _unusedCacheGUIDs[i]);
            _unusedCacheGUIDs.RemoveAt(i);
            if (OperationSystem.IsBusy)
                break;
        }

        Progress = _unusedFileTotalCount == 0 ? 1 : 1 - (float)_unusedCacheGUIDs.Count / _unusedFileTotalCount;
        if (_unusedCacheGUIDs.Count > 0)
            return;
        _steps = ESteps.Done;
        Succeed();
    }
}
