/*
 * Fills two labels with the app version and the resource version, and builds the version strings
 * for other callers. The static methods work through the instance that OnCreated stores. OnCreated
 * also blanks both labels, so the texts appear after a later call of Show. Without an instance,
 * Show and Destroy do nothing.
 */
using Engine.Application;
using Engine.Native;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

/// <summary>Shows the application's version and the resource version in two labels.</summary>
public class ShowAppInfo : StageBehaviour
{
    public Label? m_AppVersion, m_ResCfgVersion;

    static ShowAppInfo() => App.Ended += static () => Instance = null;

    /// <summary>The most recently created instance.</summary>
    public static ShowAppInfo? Instance { get; private set; }

    public static void Show() => SetTexts(GetAppVersionText, GetResString);

    public static void Destroy()
    {
        if (Instance != null)
            Destroy(Instance.SceneObject);
    }

    public static string GetAppVersionText() => SystemLangMrg.GetSystemLang("AppVersion") + GameVersion.GetAppVersion();

    public static string GetResString() => SystemLangMrg.GetSystemLang("ResVersion") + GameVersion.GetResVersion();

    public static string GetConfString() => SystemLangMrg.GetSystemLang("ConfVersion") + GameVersion.GetCfgVersion();

    /// <summary>The version code of the Android package; 0 where there is none.</summary>
    public static int GetAppVersionCode()
    {
        if (NativeSide.Activity is not { } activity || activity.Call<NativeObject?>("getPackageManager") is not { } packages)
            return 0;
        // Both wrappers are disposed on leaving the block, even if a call throws. The flags
        // argument 0 asks Android for no optional package details, and the version code is filled
        // in without them.
        using (packages)
        using (NativeObject info = packages.Call<NativeObject>("getPackageInfo", activity.Call<string>("getPackageName"), 0))
            return info.Field<int>("versionCode");
    }

    protected override void OnCreated()
    {
        // Must come before Hide, which reaches the labels through Instance.
        Instance = this;
        Hide();
    }

    private static void Hide() => SetTexts(static () => "", static () => "");

    /// <summary>
    /// Takes functions instead of strings, so that a text is built only if its label exists.
    /// </summary>
    private static void SetTexts(Func<string> app, Func<string> content)
    {
        if (Instance == null)
            return;
        if (Instance.m_AppVersion != null)
            Instance.m_AppVersion.Text = app();
        if (Instance.m_ResCfgVersion != null)
            Instance.m_ResCfgVersion.Text = content();
    }
}
