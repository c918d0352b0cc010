using System.Globalization;
using System.IO.Compression;
using ClientKit;
using Engine.Application;
using Engine.Assets;
using Engine.Web;
using Package.Runtime.CommonUtils;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>
/// The client kit's localized strings and error-code messages. Each language has a built-in table;
/// a downloaded table can add keys but not override built-in ones.
/// </summary>
public sealed class CommonDataLanguageManager : BaseManager<CommonDataLanguageManager>
{
    private const string commonDataFileName = "commonData";
    private const string ERRCOD_FILE_PATH = "commonData/errCodeConfig";
    private const string LOCALIZATION_RESOURCE_PATH = "commonData/localizationResource";
    private const string LanVersionFileName = "CommonDataLanVersion.txt";

    private string language = "";
    private Dictionary<string, string> builtIn = [];
    private Dictionary<string, string> downloaded = [];
    private Dictionary<string, ErrCodeTip>? errorTips = [];

    private static string TextFolder => $"{Folders.Persistent}/{LOCALIZATION_RESOURCE_PATH}";

    private static string VersionFile => $"{TextFolder}/{LanVersionFileName}";

    // The language code comes from the user service, so it must be escaped before use in a path.
    private string TableName => "ORVK_Common_Data_" + FileNames.Segment(language);

    private static CommDataConfig? Configuration => CommonDataSDK.GetCommonGlobalConfig();

    public override void Init()
    {
        base.Init();
        language = CommonUserManager.Instance.GetCurrentUserLang();
        if (language.Length == 0)
            language = "en";
        LoadCommDataLan();
        HotfixLocalization();
    }

    /// <summary>Returns the localized string for a key, or an empty string if the key is unknown.</summary>
    public string GetLanguage(string? key)
    {
        if (key == null)
            return "";
        return builtIn.GetValueOrDefault(key) ?? downloaded.GetValueOrDefault(key, "");
    }

    public void ChangeLan(string? userLan)
    {
        if (string.IsNullOrEmpty(userLan))
            return;
        language = userLan;
        LoadCommDataLan();
        LoadUpdateLocalization();
    }

    /// <summary>Returns the localized message for a service error code, or an empty string if none should be shown.</summary>
    public string GetErrCondeLan(string? errCode) =>
        errCode != null && errorTips?.GetValueOrDefault(errCode) is { tipType: 1 } tip ? GetLanguage(tip.dialogId) : "";

    /// <summary>Loads the built-in table for the current language.</summary>
    public void LoadCommDataLan()
    {
        string path = $"ORVKCommonDataSDK/localization/{TableName}";
        CommonDataSDKLog.Log(TAG, "load language : " + path);
        builtIn = [];
        if (BuiltIn.Load<TextAsset>(path) is not { } table)
        {
            CommonDataSDKLog.Error(TAG, "load err path : " + path);
            return;
        }

        CommonDataSDKLog.Log(TAG, "load lanText : " + table.Text);
        builtIn = SplitLanStr(table.Text);
        if (builtIn.Count == 0)
            CommonDataSDKLog.Error(TAG, "load err language dic is null or empty : " + path);
    }

    /// <summary>Loads the tables on disk and, unless they are newer than the configured version, starts downloading the configured ones.</summary>
    public void HotfixLocalization()
    {
        if (Configuration is not { localizationResourceVersion: not 0 } configuration)
            return;
        int? local = ReadTextVersion();
        if (local != null)
            LoadUpdateLocalization();
        if (local == null || configuration.localizationResourceVersion >= local)
            DownloadLocalization();
    }

    /// <summary>Loads the downloaded table for the current language.</summary>
    public void LoadUpdateLocalization()
    {
        string path = $"{TextFolder}/{TableName}.txt";
        if (!File.Exists(path))
            CommonDataSDKLog.Error(TAG, "commdata load update language err : path is not exists! path : " + path);
        downloaded = SplitLanStr(ReadText(path));
    }

    /// <summary>Starts downloading the configured tables. The old ones are replaced only after the archive is verified and extracted.</summary>
    public void DownloadLocalization() => Download().Forget();

    /// <summary>Parses a table of "key=value" lines, split at the first "=". Lines with an empty key or value are skipped.</summary>
    public Dictionary<string, string> SplitLanStr(string? text)
    {
        var entries = new Dictionary<string, string>();
        using var lines = new StringReader(text ?? "");
        while (lines.ReadLine() is { } line)
        {
            int equals = line.IndexOf('=');
            if (equals < 0 || equals == line.Length - 1)
                continue;
            string key = line[..equals].Trim();
            if (key.Length > 0)
                entries[key] = line[(equals + 1)..];
        }

        return entries;
    }

    /// <summary>Loads the error-tip table from disk if its version and MD5 match the configuration, otherwise downloads it.</summary>
    public void CheckErrCodeTipConfig()
    {
        try
        {
            string folder = $"{Folders.Persistent}/{ERRCOD_FILE_PATH}";
            string versionFile = folder + "/errConfigVersion.txt", tableFile = folder + "/errorConfig.txt";
            Directory.CreateDirectory(folder);
            if (MatchesConfiguration(tableFile, versionFile))
                LoadLocalErrConfig(tableFile);
            else
                DownloadErrConfig(folder, tableFile, versionFile).Forget();
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"CheckErrCodeTipConfig err : {e}");
        }
    }

    public void LoadLocalErrConfig(string path)
    {
        CommonDataSDKLog.Log(TAG, "load local errConfig,path " + path);
        errorTips = ReadErrorTips(path);
    }

    /// <summary>Downloads the error-tip table. The old one stays in use, and on disk, unless a readable new one arrives.</summary>
    public async Task DownloadErrConfig(string errConfigPath, string localErrconfigPath, string versionPath)
    {
        string received = localErrconfigPath + ".new";
        try
        {
            if (Configuration?.errorConfig is not { url.Length: > 0 } configured)
            {
                CommonDataSDKLog.Error(TAG, "未配置 errorConfig.");
                errorTips = [];
                foreach (string file in Directory.GetFiles(errConfigPath))
                {
                    CommonDataSDKLog.Log(TAG, "delete file: " + file);
                    File.Delete(file);
                }

                return;
            }

            if (File.Exists(localErrconfigPath))
                LoadLocalErrConfig(localErrconfigPath);
            CommonDataSDKLog.Log(TAG, "DownloadErrConfig url : " + configured.url);
            using WebRequest request = WebRequest.Get(configured.url);
            request.SaveTo = received;
            await request.Send().Task.WaitAsync(Ended);
            CommonDataSDKLog.Log(TAG, "DownloadErrConfig finish");
            if (request.Error.Length > 0)
            {
                CommonDataSDKLog.Error(TAG, "DownloadErrConfig err :" + request.Error);
                return;
            }

            if (ReadErrorTips(received) is not { } tips)
                return;
            File.Move(received, localErrconfigPath, overwrite: true);
            errorTips = tips;
            File.WriteAllText(versionPath, configured.version.ToString(CultureInfo.InvariantCulture));
        }
        catch (Exception e) when (!dirty)
        {
            CommonDataSDKLog.Log(TAG, $"DownloadErrConfig err : {e}");
        }
    }

    /// <summary>Returns null if the file can't be read.</summary>
    private Dictionary<string, ErrCodeTip>? ReadErrorTips(string path)
    {
        try
        {
            return Json.ReadReceived<Dictionary<string, ErrCodeTip>>(File.ReadAllText(path), JsonStyle.Members);
        }
        catch (Exception)
        {
            CommonDataSDKLog.Error(TAG, "parse errCodeTipConfig err : " + path);
            return null;
        }
    }

    /// <summary>The version of the downloaded tables; null when there are none, or when it cannot be read.</summary>
    private int? ReadTextVersion()
    {
        string path = VersionFile;
        if (!File.Exists(path))
            return null;
        CommonDataSDKLog.Log(TAG, "localization version path: " + path);
        string? content = ReadText(path);
        if (content == "")
        {
            File.Delete(path);
            CommonDataSDKLog.Error(TAG, "commondata localization version file err: content is null.");
            return null;
        }

        return Json.TryReadWhole(new JsonParserEZ(content)["lanVersion"], out int version) ? version : null;
    }

    private async Task Download()
    {
        CommonDataSDKLog.Log(TAG, "commondata DownloadLocalization : start download language.");
        CommDataConfig configured = Configuration!;
        try
        {
            if (await Fetch(configured) is { } archive && Unpack(archive))
                File.WriteAllText(VersionFile, $$"""{"lanVersion": {{configured.localizationResourceVersion}}}""");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CommonDataSDKLog.Error(TAG, e);
        }

        LoadUpdateLocalization();
    }

    /// <summary>Downloads the archive and returns its path; null if the download fails or the MD5 doesn't match.</summary>
    private async Task<string?> Fetch(CommDataConfig configured)
    {
        if (FileNames.FromUrl(configured.localizationResourceUrl) is not { } name)
        {
            CommonDataSDKLog.Error(TAG, "commondata localization download err  : no file name in " + configured.localizationResourceUrl);
            return null;
        }

        string destination = $"{Folders.Persistent}/{commonDataFileName}/{name}";
        Directory.CreateDirectory(Path.GetDirectoryName(destination)!);
        File.Delete(destination);
        CommonDataSDKLog.Log(TAG, "commonData localization download destPath  : " + destination);
        using WebRequest request = WebRequest.Get(configured.localizationResourceUrl!);
        request.SaveTo = destination;
        await request.Send().Task.WaitAsync(Ended);
        if (request.Error.Length > 0)
            CommonDataSDKLog.Error(TAG, "commondata localization download err  : " + request.Error);
        if (!File.Exists(destination))
        {
            CommonDataSDKLog.Error(TAG, "commondata localization download err  :destPath not exists " + destination);
            return null;
        }

        string hash = HashOf(destination);
        if (hash == configured.localizationResourceMd5)
            return destination;
        CommonDataSDKLog.Error(TAG, $"UpdateLocalization:{destination},file hash({hash}) != config hash({configured.localizationResourceMd5})");
        return null;
    }

    /// <summary>Replaces the old tables. Extracts to a staging folder first, so that a damaged archive leaves them intact.</summary>
    private bool Unpack(string archive)
    {
        string folder = TextFolder, staging = folder + ".new";
        CommonDataSDKLog.Log(TAG, $"commondata Extract zip {archive} to {folder}");
        try
        {
            DeleteFolder(staging);
            ZipFile.ExtractToDirectory(archive, staging, overwriteFiles: true);
            DeleteFolder(folder);
            Directory.Move(staging, folder);
            return true;
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
            if (!Directory.Exists(folder))
                CommonDataSDKLog.Error(TAG, "localization updatePath not found : " + folder);
            return false;
        }
    }

    /// <summary>Returns the file's content, or null if it is missing or unreadable.</summary>
    private string? ReadText(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllText(path) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CommonDataSDKLog.Error(TAG, e);
            return null;
        }
    }

    private static void DeleteFolder(string folder)
    {
        if (Directory.Exists(folder))
            Directory.Delete(folder, recursive: true);
    }

    private string HashOf(string path)
    {
        try
        {
            using FileStream file = File.OpenRead(path);
            return OrvkUtilSDK.GetMD5Hash(file);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
            return "";
        }
    }

    private bool MatchesConfiguration(string tableFile, string versionFile)
    {
        if (!File.Exists(tableFile) || !File.Exists(versionFile) || Configuration?.errorConfig is not { url.Length: > 0, md5.Length: > 0 } configured)
            return false;
        string version = string.Concat(File.ReadAllText(versionFile).Where(c => c is not (' ' or '\n' or '\t')));
        if (int.TryParse(version, CultureInfo.InvariantCulture, out int local))
            return EncryptHelper.stringMD5(File.ReadAllText(tableFile)) == configured.md5 && local == configured.version;
        CommonDataSDKLog.Error(TAG, "errConfigVersion err");
        return false;
    }
}
