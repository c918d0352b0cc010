using System.Globalization;
using ClientKit;
using Engine.Application;
using Package.Runtime.CommonUtils;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>Requests the remote configuration once per instance and exposes its sections. The saved copy is used until the service replies.</summary>
public sealed class ConfigManager
{
    public const string CONFIG_NAMEV4 = "CONFIG_NAMEV4";

    private const string TAG = nameof(ConfigManager);
    private const float RetrySeconds = 1;

    private static ConfigManager? current;

    private readonly CancellationTokenSource ended = new();
    private SDKConfig sections = new();

    // The last load. Its result is null after a failure.
    private Task<string?>? load;
    private string? textFromLocal;

    static ConfigManager() => App.Ended += static () => current?.Destroy();

    public static ConfigManager Instance => current ??= new();

    /// <summary>Completes with the request that is under way, even if that fails.</summary>
    internal Task Loading => Task.WhenAny(load ?? Task.CompletedTask);

    private bool dirty => ended.IsCancellationRequested;

    /// <summary>Starts the request, or joins the one under way or already answered. See <see cref="CommonDataSDK.InitConfig"/> for the callbacks.</summary>
    public void GetConfig(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr,
        Action? onLoadWithError, int areaType = 0) =>
        Load(onLoadedFromServer, onLoadFromLocal, onLoadedFromServerWithStr, onLoadWithError).Forget();

    /// <summary>Discards this instance. The reply to a pending request is ignored and its callbacks are never invoked.</summary>
    public void Destroy()
    {
        // Asynchronous, so that awaiting code resumes in a later frame, not inside this call.
        ended.CancelAsync().Forget();
        if (current == this)
            current = null;
    }

    /// <summary>Applies the saved configuration, if there is one.</summary>
    public void LoadLocalConfig(string? userId)
    {
        if (textFromLocal != null || ReadLocalConfig(userId) is not { Length: > 0 } saved)
            return;
        textFromLocal = saved;
        ParseConfig(saved);
    }

    /// <summary>Returns the decrypted saved configuration, or an empty string if it is missing or unreadable.</summary>
    public string ReadLocalConfig(string? userId)
    {
        string? saved = SaveHelper.GetString(userId, CONFIG_NAMEV4, "");
        if (string.IsNullOrEmpty(saved))
            return "";
        try
        {
            return Cipher.Decrypt(saved) ?? "";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CommonDataSDKLog.Error(TAG, e);
            return "";
        }
    }

    /// <summary>Saves the configuration in the user's preferences, encrypted because it contains the API secret.</summary>
    public void SaveConfig2Local(string? userId, string configJson)
    {
        try
        {
            SaveHelper.SetString(userId, CONFIG_NAMEV4, Cipher.Encrypt(configJson));
            Preferences.Save();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            CommonDataSDKLog.Error(TAG, e);
        }
    }

    /// <summary>Splits a configuration into its sections. A missing section is logged and keeps its previous value.</summary>
    public void ParseConfig(string? dataStr)
    {
        if (string.IsNullOrEmpty(dataStr))
        {
            CommonDataSDKLog.Error(TAG, "InitConfig ParseConfig error : getConfig data null");
            return;
        }

        sections.sourceString = dataStr;
        var json = new JsonParserEZ(dataStr);
        Section("chat", "cahtConfigJson", ref sections.ChatConfig);
        if (Section("commondata", "commonDataConfig", ref sections.commondataConfig))
            ReadCommonData(sections.commondataConfig!);
        Section("community", "commStageToken", ref sections.community);
        Section("friend", "friendToken", ref sections.friendConfig);
        if (json["mail"] is { } mail)
            sections.mailConfig = mail;
        else
            ReportMissing("mailModuleToken");
        Section("net", "netConfig", ref sections.netConfig);
        Section("pictureupload", "pictureLoadToken", ref sections.pictureConfig);
        Section("userInfo", "userModeleToken", ref sections.userInfo);

        bool Section(string key, string nameInError, ref string? section)
        {
            if (json[key] is not { Length: > 0 } text)
            {
                ReportMissing(nameInError);
                return false;
            }

            section = text;
            return true;
        }

        static void ReportMissing(string name) => CommonDataSDKLog.Error(TAG, $"InitConfig ParseConfig error : {name}  null");
    }

    /// <summary>Builds the JSON body of the configuration request.</summary>
    public string ConfigParam(string? appId, string? deviceId, string? userId, int serverId)
    {
        string param = Json.Write(new ConfigRequestParam(appId, deviceId, userId, serverId));
        CommonDataSDKLog.Log(TAG, "ConfigManager.Init : param : " + param);
        Log.Info("序列化成功2！");
        return param;
    }

    /// <summary>Builds the signed query string of the configuration request.</summary>
    public string ConvertUrlParams(string? appId, string? userId)
    {
        string now = TimeHelper.ClientTimeNow().ToString(CultureInfo.InvariantCulture);
        return $"u={userId}&t={now}&s={EncryptHelper.signInitConfig(appId, userId, now)}&a={appId}";
    }

    /// <summary>Requests the configuration, applies the reply and returns its text; null if that fails or this instance is destroyed meanwhile.</summary>
    public async Task<string?> RequestSwitchAndConfigReqV2()
    {
        string? userId, reply;
        do
        {
            userId = CommonDataSDK.UserId;
            reply = await Request(userId);
            if (reply == null || dirty)
                return null;
        }
        // The player has logged in meanwhile.
        while (userId != CommonDataSDK.UserId);

        var result = new ConfigResData(reply);
        if (result.Valid && result.data != null)
        {
            Apply(userId, result.data);
            return result.data;
        }

        CommonDataSDKLog.WarnOfService(DomainConfigV2.CONFIG_REQUEST, reply);
        CommonDataSDKLog.Error(TAG, "RequestSwitchAndConfig Error,ret:" + Secrets.Mask(reply));
        return null;
    }

    public string? GetMailGlobalConfig() => sections.GetMail();

    public string? GetChatConfigJson() => sections.GetChat();

    public string? GetNetConfigJson() => sections.netConfig;

    public string? GetCommunityConfigJson() => sections.GetCommunity();

    public CommDataConfig? GetCommonGlobalConfig() => sections.commonDataConfigObj;

    public string? GetCommDataConfigJson() => sections.GetCommonDataConfig();

    public string? GetSourceString() => sections.sourceString;

    public string? GetUserInfoJson() => sections.userInfo;

    public string? GetPictureloadConfig() => sections.GetPictureLoadConfig();

    public string? GetFriendConfig() => sections.GetFriendConfig();

    /// <summary>Forgets what was loaded before the login. A request that is still under way repeats itself for the player.</summary>
    internal static void StartOver()
    {
        if (current is not { load.IsCompleted: false } waiting)
        {
            current?.Destroy();
            return;
        }

        waiting.sections = new SDKConfig();
        waiting.textFromLocal = null;
        DomainConfigV2.SetDefault();
        waiting.LoadLocalConfig(CommonDataSDK.UserId);
    }

    private static LocalCipher Cipher => new(Folders.Persistent + "/commonData/config.key");

    private async Task Load(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr, Action? onLoadWithError)
    {
        // After a failure, whoever asks again wants another try.
        bool isFirst = load is not ({ IsCompleted: false } or { IsCompletedSuccessfully: true, Result: not null });
        if (isFirst)
        {
            DomainConfigV2.SetDefault();
            LoadLocalConfig(CommonDataSDK.UserId);
            load = load == null ? RequestSwitchAndConfigReqV2() : TryAgain();
            Callbacks.Run(onLoadFromLocal, textFromLocal);
        }

        string? text = await load!;
        if (text == null)
        {
            Report(onLoadWithError);
            return;
        }

        if (isFirst)
            Report(() => Callbacks.Run(onLoadedFromServerWithStr, text));
        Report(onLoadedFromServer);
        if (!isFirst)
            Report(() => Callbacks.Run(onLoadedFromServerWithStr, text));
    }

    private async Task<string?> TryAgain()
    {
        // Games call again in their error callback, which would otherwise send a request in every frame.
        await Await.RealSeconds(RetrySeconds, ended.Token);
        return await RequestSwitchAndConfigReqV2();
    }

    // A callback that changes the user is the last one.
    private void Report(Action? callback)
    {
        if (!dirty)
            Callbacks.Run(callback);
    }

    /// <summary>Returns null if this instance is destroyed meanwhile.</summary>
    private async Task<string?> Request(string? userId)
    {
        string body = ConfigParam(CommonDataSDK.AppId, CommonDataSDK.DeviceId, userId, CommonDataSDK.ServerId);
        string query = ConvertUrlParams(CommonDataSDK.AppId, userId);
        try
        {
            string reply = (await HttpHelper.PostText(DomainConfigV2.CONFIG_REQUEST, query, body, urls: null, ended.Token)).text;
            CommonDataSDKLog.Log(TAG, "PostAsync: url= " + DomainConfigV2.CONFIG_REQUEST);
            return reply;
        }
        catch (OperationCanceledException) when (dirty)
        {
            return null;
        }
    }

    private void Apply(string? userId, string data)
    {
        SaveConfig2Local(userId, data);
        ParseConfig(data);
        if (sections.commonDataConfigObj is { } common)
        {
            DomainConfigV2.SetHttpBase(common.serverApiUrl);
            DomainConfigV2.SetWebsocketUrl(common.webSocketUrl);
            DomainConfigV2.SetServerApiSecret(common.serverApiSecret);
        }
        else
        {
            sections.commonDataConfigObj = new CommDataConfig();
        }

        CommonUserManager.Instance.SetCurrentUser(StoreOwnUser(sections.userInfo));
        CommonUserManager.Instance.UpdateDestroyUserList();
        CommonDataLanguageManager.Instance.Init();
        CommonDataLanguageManager.Instance.CheckErrCodeTipConfig();
        CommonDataSDKLog.Log(TAG, "RequestSwitchAndConfigReq,success");
    }

    private static UserInfo? StoreOwnUser(string? json)
    {
        if (string.IsNullOrEmpty(json))
            return null;
        UserInfo? user = null;
        try
        {
            Log.Info("Userinfo:=" + Secrets.Mask(json));
            user = Json.ReadReceived<UserInfo>(json, JsonStyle.Members);
            Log.Info("Userinfo__2:=" + Secrets.Mask(json));
            if (user != null && CommonDataDBManager.Instance.GetUserData(user.userId) is { } stored)
                user.previousSyncTime = stored.previousSyncTime;
            CommonDataDBManager.Instance.ReplaceOrInsertUserInfoAsync(user).Forget();
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, e);
        }

        return user;
    }

    private void ReadCommonData(string json)
    {
        try
        {
            sections.commonDataConfigObj = Json.ReadReceived<CommDataConfig>(json, JsonStyle.Members);
        }
        catch (Exception e)
        {
            CommonDataSDKLog.Error(TAG, $"InitConfig ParseConfig error : commonDataConfig  ToObject err {e}");
        }
    }
}
