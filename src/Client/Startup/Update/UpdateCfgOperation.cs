/*
 * Fetches a versioned hash list, then the archive whose hash it gives, and unpacks the archive
 * into the persistent configuration folder. InternalOnStart sets the first step; Step then calls
 * Advance until a step returns false, and each step names its successor through ContinueWith or
 * ContinueNextFrame. The downloads are polled: the hash list through its operation, the archive
 * through a flag that a callback sets. Success and failure both go through End, where an empty
 * error text means success.
 */
using System.IO.Compression;
using BrennAsset;
using Engine.Application;
using QUON.Common;
using QUON.Downloader;
using QUON.Resource;
using EOperationStatus = QUON.Common.EOperationStatus;

namespace QUON.HotUpdate;

/// <summary>The legacy configuration update, which downloads one archive of data files. Only game code starts it.</summary>
public class UpdateCfgOperation : HotUpdateBaseOperation
{
    /// <summary>
    /// Counts attempts, not repeats: the counter rises before a download and is compared after it,
    /// so attempts 1 and 2 may be followed by another, while a failed attempt 3 ends the update.
    /// </summary>
    private const int RETRY_COUNT = 3;
    private const string ArchiveName = "config.zip";

    private ESteps steps;
    private DownloadFileOperation? donwloadConfigHash;
    private DownloaderManager? downLoaderMgr;
    /// <summary>
    /// Set by the downloader's callback whatever the outcome; CheckConfig judges success by whether
    /// the archive exists.
    /// </summary>
    private bool checkConfigZipLoaded;
    private string version = "", configFileListName = "", configZipName = "";
    private int retryCount;

    public static event Action? OnUpdateCfgStart;

    public static event Action? OnUpdateCfgFailed;

    public static event Action? OnUpdateCfgSucceed;

    /// <summary>
    /// Static events keep their handlers beyond a single operation, so they are emptied when the
    /// application ends.
    /// </summary>
    static UpdateCfgOperation() => App.Ended += static () => OnUpdateCfgStart = OnUpdateCfgFailed = OnUpdateCfgSucceed = null;

    private enum ESteps
    {
        None = 0,
        Begin = 1,
        CheckVersion = 2,
        LoadConfigHash = 3,
        OnCheckConfigHash = 4,
        DownloadConfig = 5,
        OnCheckConfig = 6,
        UnzipConfig = 7,
    }

    private static string Folder => BrennAssetDefine.GetConfPersistentPath();

    internal override void InternalOnStart()
    {
        LogStep("InternalOnStart");
        steps = ESteps.Begin;
    }

    /// <summary>
    /// One call can pass several steps: the first runs from Begin to the first poll of the hash
    /// list, unless the version is rejected or already present.
    /// </summary>
    private protected override void Step()
    {
        while (Advance())
        {
        }
    }

    /// <summary>
    /// Either download may not have begun yet, hence the null checks.
    /// </summary>
    internal override void InternalOnAbort()
    {
        donwloadConfigHash?.SetAbort();
        DisposeDownloader();
    }

    private protected override void Abandon(string error) => End(error);

    /// <summary>Runs the current step. True if the next one follows in the same frame.</summary>
    private bool Advance() => steps switch
    {
        ESteps.Begin => Begin(),
        ESteps.CheckVersion => CheckVersion(),
        ESteps.LoadConfigHash => LoadConfigHash(),
        ESteps.OnCheckConfigHash => CheckConfigHash(),
        ESteps.DownloadConfig => DownloadConfig(),
        ESteps.OnCheckConfig => CheckConfig(),
        ESteps.UnzipConfig => UnzipConfig(),
        _ => false,
    };

    private bool Begin()
    {
        Callbacks.Run(ref OnUpdateCfgStart);
        // Read once and kept, so that file names and addresses agree in all later steps even if
        // GameVersion receives another record meanwhile.
        version = GameVersion.GetUpdateCfgVersion();
        // The version comes from a server and becomes part of file names.
        if (version.Length > 0 && !PathHelper.IsFileName(version))
            return End($"\"{version}\" is not a valid configuration version.");
        configFileListName = string.Format(ResourceConst.ConfigFileListNameWithVersion, version);
        configZipName = string.Format(ResourceConst.ConfigZipNameWithVersion, version);
        LogStep($"ESteps.Begin,_configFileListName:{configFileListName},_configZipName:{configZipName}");
        return ContinueWith(ESteps.CheckVersion);
    }

    private bool CheckVersion()
    {
        LogStep("ESteps.CheckVersion");
        if (version == GameVersion.GetClientCfgVersion())
        {
            LogStep($"ESteps.CheckVersion,GameVersion.GetUpdateCfgVersion():{version} == GameVersion.GetClientCfgVersion():{version}");
            return End("");
        }

        // Unpack gives files such names: client_cfg.bin becomes client_cfg_1.2.bin for version
        // 1.2. One missing file is enough to start the whole download.
        string[] files = [$"client_cfg_{version}.bin", $"sheet_cfg_{version}.dat", $"single_cfg_{version}.dat"];
        if (Array.TrueForAll(files, static file => File.Exists($"{Folder}/{file}")))
        {
            LogStep($"ESteps.CheckVersion,{version} exist!");
            return End("");
        }

        retryCount = 0;
        return ContinueWith(ESteps.LoadConfigHash);
    }

    private bool LoadConfigHash()
    {
        retryCount++;
        Error = "";
        string savePath = $"{Folder}/{configFileListName}";
        string[] urls = GetUrls(configFileListName);
        LogStep($"ESteps.DownloadConfigHash,savePath:{savePath},{(urls.Length > 1 ? "urls" : "url")}:{string.Join(",", urls)}");
        donwloadConfigHash = new DownloadFileOperation(urls, savePath, "cfg_hash_list", null, resume: false);
        donwloadConfigHash.AutoStart();
        return ContinueWith(ESteps.OnCheckConfigHash);
    }

    private bool CheckConfigHash()
    {
        // Returning false without changing the step repeats this poll at the next call of Step.
        if (!donwloadConfigHash!.IsDone)
            return false;
        if (donwloadConfigHash.Status == EOperationStatus.Failed)
            Error = donwloadConfigHash.Error;
        else if (!File.Exists($"{Folder}/{configFileListName}"))
            Error = "download config hash fail";

        if (Error.Length == 0)
        {
            // The archive gets three attempts of its own, whatever the hash list used up.
            retryCount = 0;
            return ContinueNextFrame(ESteps.DownloadConfig);
        }

        return retryCount >= RETRY_COUNT ? End(Error) : ContinueNextFrame(ESteps.LoadConfigHash);
    }

    private bool DownloadConfig()
    {
        // Must be cleared before the downloader starts, or a retry would be judged by the previous
        // attempt's end.
        checkConfigZipLoaded = false;
        retryCount++;
        Error = "";
        string hash;
        try
        {
            hash = ReadHash();
        }
        catch (Exception e)
        {
            // The hash list is truncated; the next update downloads it again.
            return End(e.Message);
        }

        // On a retry, the previous attempt's downloader is still held, since CheckConfig does not
        // release it.
        DisposeDownloader();
        downLoaderMgr = DownloaderManager.Create(1);
        downLoaderMgr.m_RestartFlag = true;
        downLoaderMgr.computeDownloadSpeed = true;
        downLoaderMgr.OnUpdateEnd = (_, _) => checkConfigZipLoaded = true;
        if (UpdateUIController.instance is { } ui)
        {
            ui.RegisterDownLoaderMgr(downLoaderMgr);
            downLoaderMgr.OnUpdateProgress = ui.SetDownLoadInfo;
        }

        downLoaderMgr.AddTaskData(GetUrls(configZipName), $"{Folder}/{configZipName}", "configzip", 0, hash,
            checkHash: true, resume: false, onLoadBack: null, userData: null, putFirst: false);
        downLoaderMgr.SetOffset(downLoaderMgr.GetCurLoadCount(), downLoaderMgr.GetShowDownSize());
        downLoaderMgr.Ready();
        downLoaderMgr.Start(OperationSystemAgent);
        return ContinueWith(ESteps.OnCheckConfig);
    }

    /// <summary>The archive's hash from the downloaded hash list; empty if it is not listed.</summary>
    private string ReadHash()
    {
        // A false result and a missing entry end alike: they are logged and empty text goes on to
        // the download task. Only an exception stops DownloadConfig.
        if (BinaryFileUtils.DeserializeDictionary($"{Folder}/{configFileListName}", out var hashes) && hashes.TryGetValue(ArchiveName, out string? hash))
            return hash;
        Log.Error("File Hash not contains ");
        return "";
    }

    private bool CheckConfig()
    {
        if (!checkConfigZipLoaded)
            return false;
        LogStep("ESteps.OnCheckDownloadConfig");
        if (File.Exists($"{Folder}/{configZipName}"))
        {
            // The hash list is kept until the archive has arrived, because each retry of
            // DownloadConfig reads it again.
            File.Delete($"{Folder}/{configFileListName}");
            return ContinueNextFrame(ESteps.UnzipConfig);
        }

        return retryCount >= RETRY_COUNT ? End("download config zip fail") : ContinueNextFrame(ESteps.DownloadConfig);
    }

    private bool UnzipConfig()
    {
        string path = $"{Folder}/{configZipName}";
        LogStep($"ESteps.UnzipConfig,configZipFile:{path}");
        try
        {
            using ZipArchive archive = ZipFile.OpenRead(path);
            Unpack(archive);
        }
        catch (Exception e)
        {
            // DownloadConfig left Error empty, so End sees a failure only if opening or unpacking
            // threw.
            Error = e.Message;
        }

        // The archive was closed on leaving the try block. It is deleted after a failed extraction
        // too, so it does not remain for a later update.
        File.Delete(path);
        return End(Error);
    }

    /// <summary>Extracts each file with the version in its name, so that older versions stay usable if this update fails.</summary>
    private void Unpack(ZipArchive archive)
    {
        // The trailing separator matters: without it, the folder /data/conf would also accept
        // /data/conf2/a.dat as lying inside.
        string root = Path.GetFullPath(Folder) + Path.DirectorySeparatorChar;
        // Entries with an empty name are folders; those needed are created along with their files.
        ZipArchiveEntry[] files = [.. archive.Entries.Where(static entry => entry.Name.Length > 0)];
        for (int i = 0; i < files.Length; i++)
        {
            // Resolves ".." before the comparison, so "../a.dat" is seen as a file of the parent
            // folder and refused.
            string path = Path.GetFullPath(root + files[i].FullName);
            if (!path.StartsWith(root, StringComparison.Ordinal))
                throw new InvalidDataException($"The archive holds \"{files[i].FullName}\", which lies outside the folder.");
            string folder = Path.GetDirectoryName(path)!, tempPath = path + ".tmp";
            Directory.CreateDirectory(folder);
            // The final name appears only once the file is complete, which CheckVersion's
            // existence test relies on. For version 1.2, sheet_cfg.dat passes through
            // sheet_cfg.dat.tmp to sheet_cfg_1.2.dat.
            files[i].ExtractToFile(tempPath, overwrite: true);
            File.Move(tempPath, Path.Combine(folder, $"{Path.GetFileNameWithoutExtension(path)}_{version}{Path.GetExtension(path)}"), overwrite: true);
            UpdateUIController.instance?.SetUnzipInfo(i + 1, files.Length);
        }
    }

    private static string[] GetUrls(string fileName)
    {
        string[] all = GameVersion.GetUpdateCfgDownloadAddressV2();
        // The single address serves only when the list is empty. Two listed addresses give two
        // URLs for the same file.
        return Array.ConvertAll(all.Length > 0 ? all : [GameVersion.GetUpdateCfgDownloadAddress()], address => $"{address}/{fileName}");
    }

    private bool ContinueWith(ESteps next)
    {
        steps = next;
        return true;
    }

    private bool ContinueNextFrame(ESteps next)
    {
        steps = next;
        return false;
    }

    /// <summary>
    /// Setting the step to None makes further calls of Advance do nothing. Status and Error are
    /// final before the handlers run. The result is always false, so a step can return this call
    /// directly.
    /// </summary>
    private bool End(string error)
    {
        DisposeDownloader();
        (steps, Error) = (ESteps.None, error);
        if (error.Length == 0)
        {
            Status = EOperationStatus.Succeed;
            Callbacks.Run(ref OnUpdateCfgSucceed);
        }
        else
        {
            Status = EOperationStatus.Failed;
            Callbacks.Run(ref OnUpdateCfgFailed);
        }

        return false;
    }

    /// <summary>
    /// Clearing the field lets a retry, End and an abort each call this without disposing the same
    /// downloader twice.
    /// </summary>
    private void DisposeDownloader()
    {
        downLoaderMgr?.Dispose();
        downLoaderMgr = null;
    }
}
