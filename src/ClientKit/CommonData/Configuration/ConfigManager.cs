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

    private static ConfigManager? current;

    private readonly CallbackList<Action> loadedFromServer = new(), loadedWithError = new();
    private readonly CallbackList<Action<string?>> loadedFromServerWithText = new(), loadedFromLocal = new();
    private readonly CancellationTokenSource ended = new();

    private SDKConfig sections = new();
    private Outcome outcome;
    // Separate from the outcome, because a callback of the last load may start the next one.
    private bool requesting;
    // The player has changed since the pending request was sent.
    private bool isOutdated;
    private string? textFromServer;
    private string? textFromLocal;

    static ConfigManager() => App.Ended += static () => current?.Destroy();

    private enum Outcome
    {
        None,
        Succeeded,
        Failed,
    }

    public static ConfigManager Instance => current ??= new();

    private bool dirty => ended.IsCancellationRequested;

    /// <summary>Starts the request, or reports the outcome of the one already made. See <see cref="CommonDataSDK.InitConfig"/> for the callbacks.</summary>
    public void GetConfig(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr,
        Action? onLoadWithError, int areaType = 0) =>
        Load(onLoadedFromServer, onLoadFromLocal, onLoadedFromServerWithStr, onLoadWithError).Forget();

    /// <summary>Discards this instance. The reply to a pending request is ignored and its callbacks are never invoked.</summary>
    public void Destroy()
    {
        // Asynchronous, so that awaiting code resumes in a later frame, not inside this call.
        ended.CancelAsync().Forget();
        // This also ends a round of callbacks in progress.
        loadedFromServer.Clear();
        loadedFromServerWithText.Clear();
        loadedFromLocal.Clear();
        loadedWithError.Clear();
        if (current == this)
            current = null;
    }

    /// <summary>Applies the saved configuration and passes it to the pending local-load callbacks; they get null if there is none.</summary>
    public void LoadLocalConfig(string? userId)
    {
        ApplyLocalConfig(userId);
        loadedFromLocal.RunOnce((self: this, text: textFromLocal), static (callback, state) => state.self.Report(callback, state.text));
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

    /// <summary>Requests the configuration, applies the reply and invokes the pending callbacks.</summary>
    public async Task RequestSwitchAndConfigReqV2()
    {
        string? reply;
        ConfigResData result;
        requesting = true;
        try
        {
            do
            {
                if (isOutdated)
                    ApplyDefaults();
                isOutdated = false;
                reply = await Request();
            }
            while (isOutdated && !dirty);

            if (reply == null || dirty)
                return;
            result = new ConfigResData(reply);
        }
        finally
        {
            requesting = false;
        }

        // These invoke callbacks, which may start the next request.
        if (result.Valid && result.data != null)
            Apply(CommonDataSDK.UserId, result.data);
        else
            Fail(reply);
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

    /// <summary>
    /// Forgets what was loaded before the SDK had an identity. A request that is still in flight is repeated with the identity,
    /// so that its callbacks get the player's configuration.
    /// </summary>
    internal static void StartOver()
    {
        if (current is not { } manager)
            return;
        manager.isOutdated = manager.requesting;
        manager.outcome = Outcome.None;
        manager.textFromServer = manager.textFromLocal = null;
        manager.sections = new SDKConfig();
    }

    private static LocalCipher Cipher => new(Folders.Persistent + "/commonData/config.key");

    private async Task Load(Action? onLoadedFromServer, Action<string?>? onLoadFromLocal, Action<string?>? onLoadedFromServerWithStr, Action? onLoadWithError)
    {
        if (requesting || outcome != Outcome.None)
        {
            await Outcomes.BeforeReport();
            while (requesting && !dirty)
                await Await.NextFrame();
        }

        if (dirty)
            return;

        if (outcome == Outcome.Succeeded)
        {
            Report(onLoadedFromServer);
            // The callback may have logged in another user, for whom this text is wrong.
            if (outcome == Outcome.Succeeded)
                Report(onLoadedFromServerWithStr, textFromServer);
            else
                GetConfig(null, null, onLoadedFromServerWithStr, onLoadWithError);
            return;
        }

        if (outcome == Outcome.Failed)
        {
            Report(onLoadedFromServer);
            Report(onLoadWithError);
            return;
        }

        AddOnce(loadedFromServer, onLoadedFromServer);
        AddOnce(loadedFromLocal, onLoadFromLocal);
        AddOnce(loadedFromServerWithText, onLoadedFromServerWithStr);
        AddOnce(loadedWithError, onLoadWithError);
        // Set before the local-load callbacks run: one that calls GetConfig must wait instead of starting a second request.
        requesting = true;
        try
        {
            // At once even inside a callback, whose next lines may need the URLs.
            ApplyDefaults();
            await Outcomes.BeforeReport();
            if (!dirty)
                LoadLocalConfig(CommonDataSDK.UserId);
        }
        catch
        {
            requesting = false;
            throw;
        }

        if (!dirty)
            await RequestSwitchAndConfigReqV2();
    }

    private void ApplyDefaults()
    {
        DomainConfigV2.SetDefault();
        ApplyLocalConfig(CommonDataSDK.UserId);
    }

    private void ApplyLocalConfig(string? userId)
    {
        if (textFromLocal != null || ReadLocalConfig(userId) is not { Length: > 0 } saved)
            return;
        textFromLocal = saved;
        ParseConfig(saved);
    }

    /// <summary>Returns null if this instance is destroyed meanwhile.</summary>
    private async Task<string?> Request()
    {
        string? userId = CommonDataSDK.UserId;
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
        textFromServer = data;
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

        outcome = Outcome.Succeeded;
        loadedWithError.Clear();
        loadedFromServerWithText.RunOnce((self: this, data), static (callback, state) => state.self.Report(callback, state.data));
        CommonDataSDKLog.Log(TAG, "RequestSwitchAndConfigReq,success");
        loadedFromServer.RunOnce(this, static (callback, self) =>
        {
            // An earlier callback may have logged in, which makes the configuration another user's.
            if (self.outcome == Outcome.Succeeded)
                self.Report(callback);
            else
                self.GetConfig(callback, null, null, null);
        });
    }

    private void Fail(string reply)
    {
        CommonDataSDKLog.Error(TAG, "RequestSwitchAndConfig Error,ret:" + Secrets.Mask(reply));
        // A configuration that was loaded before stays in effect.
        if (outcome != Outcome.Succeeded)
            outcome = Outcome.Failed;
        loadedFromServer.Clear();
        loadedFromServerWithText.Clear();
        loadedWithError.RunOnce(this, static (callback, self) => self.Report(callback));
    }

    // A callback that changes the user is the last one.
    private void Report(Action? callbacks) => Outcomes.Report(ref callbacks, this, static (callback, self) =>
    {
        if (!self.dirty)
            callback();
    });

    private void Report(Action<string?>? callbacks, string? text) => Outcomes.Report(ref callbacks, (self: this, text), static (callback, state) =>
    {
        if (!state.self.dirty)
            callback(state.text);
    });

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

    private static void AddOnce<T>(CallbackList<T> callbacks, T? callback) where T : Delegate
    {
        if (callback != null && !callbacks.Contains(callback))
            callbacks.Add(callback);
    }
}
