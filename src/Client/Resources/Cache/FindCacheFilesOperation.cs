namespace BrennAsset;

/// <summary>Looks up which files of a package lie in the cache.</summary>
public sealed class FindCacheFilesOperation(string packageName) : PackageOperation
{
    private ESteps _steps;
    private IEnumerator<string>? _bundleFolders, _rawFileFolders;

    private enum ESteps
    {
        None,
        FindPrepare,
        FindBundleFiles,
        FindRawFiles,
        Done,
    }

    protected override void Begin() => _steps = ESteps.FindPrepare;

    protected override void Step()
    {
        if (_steps == ESteps.FindPrepare)
        {
            _bundleFolders = HashFolders(PersistentHelper.GetCachedBundleFileFolderPath(packageName));
            _rawFileFolders = HashFolders(PersistentHelper.GetCachedRawFileFolderPath(packageName));
            _steps = ESteps.FindBundleFiles;
        }

        if (_steps == ESteps.FindBundleFiles && Record(_bundleFolders, raw: false))
            _steps = ESteps.FindRawFiles;

        if (_steps == ESteps.FindRawFiles && Record(_rawFileFolders, raw: true))
        {
            _steps = ESteps.Done;
            Succeed();
        }
    }

    protected override void GiveBack()
    {
        _bundleFolders?.Dispose();
        _rawFileFolders?.Dispose();
    }

    private static IEnumerator<string>? HashFolders(string folder) => Directory.Exists(folder) ? Directory.EnumerateDirectories(folder).GetEnumerator() : null;

    /// <summary>Takes up folder by folder while there is time; true when there is none left.</summary>
    private bool Record(IEnumerator<string>? folders, bool raw)
    {
        while (folders?.MoveNext() == true)
        {
            string folder = PathHelper.GetRegularPath(folders.Current);
            foreach (FileInfo file in new DirectoryInfo(folder).EnumerateFiles())
            {
                string cacheGUID = raw ? Path.GetFileNameWithoutExtension(file.Name) : file.Name;
                if (!CacheSystem.IsCached(packageName, cacheGUID))
                    CacheSystem.RecordFile(packageName, cacheGUID, new($"{folder}/{file.Name}", "", file.Length));
            }

            if (OperationSystem.IsBusy)
                return false;
        }

        return true;
    }
}
