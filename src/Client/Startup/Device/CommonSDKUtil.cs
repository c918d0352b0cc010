using BrennAsset;
using Engine.Application;

/// <summary>Resets the client to a fresh installation.</summary>
public static class CommonSDKUtil
{
    /// <summary>Deletes all downloads and preferences synchronously, then restarts the application.</summary>
    public static void ClearAppCache()
    {
        try
        {
            Log.Info("===============>>>>>>>> ClearAppCache_Android Start");
            string temporary = Folders.Temporary;
            foreach (string folder in (string[])[PathHelper.GetPersistentRootPath(), temporary + "/Builtin", temporary + "/Download"])
            {
                if (!Directory.Exists(folder))
                    continue;
                Log.Info($"delete {folder}");
                Directory.Delete(folder, recursive: true);
            }

            Log.Info("===============>>>>>>>> ClearAppCache_Android End");
        }
        catch (Exception e)
        {
            Log.Error(e.ToString());
        }

        Log.Info("===============>>>>>>>> SavedPrefs.DeleteAll");
        Preferences.DeleteAll();
        ApplicationUtility.RestartOrKillApp();
    }
}
