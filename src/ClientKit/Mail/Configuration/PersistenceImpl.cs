using ClientKit;
using Engine.Application;

namespace Plugins.ORVKStageMailSDK;

/// <summary>One user's saved version numbers and cache folder. Never throws: failures are logged, and getters then return 0.</summary>
public sealed class PersistenceImpl
{
    private readonly string cacheDir, uploadVersionKey, pullAllVersionKey, databaseVersionKey;

    public PersistenceImpl(string? uid)
    {
        string user = string.IsNullOrEmpty(uid) ? "unknownUser" : uid;
        cacheDir = $"{ConfigManager.RootCacheDir}/{FileNames.Segment(user)}s.mail.cache";
        uploadVersionKey = user + "s.UpLoadVersion";
        pullAllVersionKey = user + "s.pull_all_mail_version";
        databaseVersionKey = user + "s.local_DataBase_version";
    }

    public void putUpLoadVersion(int version) => Save(uploadVersionKey, version, nameof(putUpLoadVersion));

    public int getUpLoadVersion() => Load(uploadVersionKey, nameof(getUpLoadVersion));

    public void putPullAllVersion(int version) => Save(pullAllVersionKey, version, nameof(putPullAllVersion));

    public int getPullAllVersion() => Load(pullAllVersionKey, nameof(getPullAllVersion));

    public void setLocalDBVersion(int version) => Save(databaseVersionKey, version, nameof(setLocalDBVersion));

    public int getLocalDBVersion() => Load(databaseVersionKey, nameof(getLocalDBVersion));

    /// <summary>Creates the folder if it is missing. Returns its path even when that fails.</summary>
    public string getUserCacheDir()
    {
        try
        {
            Directory.CreateDirectory(cacheDir);
        }
        catch (Exception e)
        {
            LogFailure(nameof(putPullAllVersion), e);
        }

        return cacheDir;
    }

    private static void Save(string key, int value, string operation)
    {
        try
        {
            Preferences.SetInt(key, value);
            Preferences.Save();
        }
        catch (Exception e)
        {
            LogFailure(operation, e);
        }
    }

    private static int Load(string key, string operation)
    {
        try
        {
            return Preferences.GetInt(key);
        }
        catch (Exception e)
        {
            LogFailure(operation, e);
            return 0;
        }
    }

    private static void LogFailure(string operation, Exception e) => ORVKMailSDKLog.LogError($"{ConfigManager.TAG} PersistenceImpl:{operation} err:{e}");
}
