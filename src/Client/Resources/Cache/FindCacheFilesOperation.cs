namespace BrennAsset;

/// <summary>Scans a package's cache folders and adds their files to the <see cref="CacheSystem"/> index.</summary>
public sealed class FindCacheFilesOperation(string packageName) : PackageOperation
{
    private ESteps steps;
    private IEnumerator<string>? bundleFolders, rawFileFolders;

    private enum ESteps
    {
        None,
        FindPrepare,
        FindBundleFiles,
        FindRawFiles,
        Done,
    }

    protected override void Begin() => steps = ESteps.FindPrepare;

    protected override void Step()
    {
        if (steps == ESteps.FindPrepare)
        {
            bundleFolders = HashFolders(PersistentHelper.GetCachedBundleFileFolderPath(packageName));
            rawFileFolders = HashFolders(PersistentHelper.GetCachedRawFileFolderPath(packageName));
            steps = ESteps.FindBundleFiles;
        }

        if (steps == ESteps.FindBundleFiles && Record(bundleFolders, raw: false))
            steps = ESteps.FindRawFiles;

        if (steps == ESteps.FindRawFiles && Record(rawFileFolders, raw: true))
        {
            steps = ESteps.Done;
            Succeed();
        }
    }

    protected override void ReleaseResources()
    {
        bundleFolders?.Dispose();
        rawFileFolders?.Dispose();
    }

    private static IEnumerator<string>? HashFolders(string folder) => Directory.Exists(folder) ? Directory.EnumerateDirectories(folder).GetEnumerator() : null;

    /// <summary>Indexes folders until the frame's time slice is used up. True when all are done.</summary>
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
