using System.Globalization;
using Engine.Application;
using Plugins.OrvkUtilSDK;

namespace Plugins.ORVKCommonDataSDK;

/// <summary>
/// Looks up user records in the memory cache, then in the database. Missing records are fetched from the user service in the background
/// and passed to the callbacks registered with <see cref="RegisterOnUpdateAction"/>. Main thread only.
/// </summary>
public sealed class CommonUserManager : BaseManager<CommonUserManager>
{
    /// <summary>The callbacks that receive fetched users, by package name.</summary>
    public readonly Dictionary<string, Action<List<UserInfo>>> OnUpdateUserHander = [];

    private const float LookupRetrySeconds = 2;
    private const string NoUserId = "find user by id,userId is null!";

    private readonly Dictionary<string, UserInfo> cache = [];
    private readonly HashSet<string> requesting = [];
    // The users whom lookups have requested since the last retry.
    private readonly HashSet<string> lookedUp = [];
    private float nextRetry;
    private Dictionary<string, int> destroyedAccounts = [];

    public void InitWithUser(UserInfo? userInfo)
    {
        SetCurrentUser(userInfo);
        UpdateDestroyUserList();
    }

    /// <summary>Caches and stores the current player's record, keeping the later of the old and new sync times.</summary>
    public void SetCurrentUser(UserInfo? userInfo)
    {
        if (userInfo == null)
            return;
        if (GetCurrentUser() is { } known && known.previousSyncTime > userInfo.previousSyncTime)
            userInfo.previousSyncTime = known.previousSyncTime;
        CommonDataDBManager.Instance.ReplaceOrInsertUserInfoAsync(userInfo).Forget();
        UpdateUserInfoInMemory(userInfo, overrideSelf: true);
    }

    /// <summary>Fetches the list of destroyed accounts in the background and marks the stored records.</summary>
    public void UpdateDestroyUserList() => SyncDestroyedAccounts().Forget();

    /// <summary>Adds a callback that receives each batch of fetched users on the main thread. A package may register several.</summary>
    public void RegisterOnUpdateAction(string packageName, Action<List<UserInfo>> onUpdateUser)
    {
        if (OnUpdateUserHander.TryGetValue(packageName, out Action<List<UserInfo>>? known))
        {
            OnUpdateUserHander[packageName] = known + onUpdateUser;
            return;
        }

        OnUpdateUserHander.Add(packageName, onUpdateUser);
        CommonDataSDKLog.Log(TAG, "register updateUser: " + packageName);
    }

    public void UnRegisterOnUpdateAction(string packageName) => OnUpdateUserHander.Remove(packageName);

    public override void Destroy()
    {
        base.Destroy();
        cache.Clear();
        OnUpdateUserHander.Clear();
    }

    public Task LoadAllLocalUserData(Action<List<UserInfo>>? action) => CommonDataDBManager.Instance.GetAllUsersAsync(action);

    /// <summary>Fetches the message senders that are unknown or whose local record is older than the message's update time.</summary>
    public void HandleMessageinfoSenderinfo(BasicUserInfo?[]? basicUserIDs)
    {
        if (basicUserIDs == null)
            return;
        var toFetch = new List<string>();
        foreach (BasicUserInfo? sender in basicUserIDs)
        {
            if (string.IsNullOrEmpty(sender?.userId))
                continue;
            if (cache.TryGetValue(sender.userId, out UserInfo? cached))
            {
                if (sender.userId != GetCurrentUserId() && cached.lastUpdateTime < sender.updateTime)
                    toFetch.Add(sender.userId);
            }
            else if (CommonDataDBManager.Instance.GetUserData(sender.userId) is not { } stored)
            {
                toFetch.Add(sender.userId);
            }
            else if (stored.lastUpdateTime < sender.updateTime)
            {
                toFetch.Add(sender.userId);
                cache[sender.userId] = stored;
            }
        }

        if (toFetch.Count > 0)
            Fetch(toFetch);
    }

    public string? GetCurrentUserId() => CommonDataSDK.UserId;

    public int GetCurrentUserServerId() => CommonDataSDK.ServerId;

    public UserInfo? GetCurrentUser() => GetUserInfoById4UI(GetCurrentUserId(), containsAlliance: false);

    public string GetCurrentUserLang() => GetCurrentUser()?.userLanguage ?? "";

    /// <summary>
    /// Returns a user's record without waiting for the network; null for an empty id. An unknown user gets a placeholder with only the id
    /// and is fetched in the background. <paramref name="containsAlliance"/> is ignored.
    /// </summary>
    public UserInfo? GetUserInfoById4UI(string? userId, bool containsAlliance)
    {
        if (string.IsNullOrEmpty(userId))
        {
            CommonDataSDKLog.Error(TAG, NoUserId);
            return null;
        }

        UserInfo known = FindLocal(userId, out Missing missing);
        if (missing != Missing.Nothing)
            Fetch([userId]);
        return known;
    }

    /// <summary>Returns a record or placeholder for each non-empty id, in order, and fetches the missing ones in the background.</summary>
    public List<UserInfo> GetUserInfoById4UI(List<string> userIds, bool containsAlliance)
    {
        var result = new List<UserInfo>(userIds.Count);
        var toFetch = new List<string>();
        foreach (string userId in userIds)
        {
            if (string.IsNullOrEmpty(userId))
            {
                CommonDataSDKLog.Error(TAG, NoUserId);
                continue;
            }

            result.Add(FindLocal(userId, out Missing missing));
            if (missing != Missing.Nothing)
                toFetch.Add(userId);
            // Each unknown user gets an immediate request of its own; stored users without details share the one below.
            if (missing == Missing.Everything)
                Fetch([userId]);
        }

        Fetch(toFetch);
        return result;
    }

    public List<UserInfo> GetUserInfoByIds(List<string>? userIds) => userIds is { Count: > 0 } ? GetUserInfoById4UI(userIds, containsAlliance: false) : [];

    /// <summary>
    /// Returns the records by id, fetching those not available locally. Ids that the service doesn't know are omitted; the result is null
    /// if no ids are given. The task faults if the request fails or the reply isn't JSON.
    /// </summary>
    public async Task<Dictionary<string, UserInfo>?> GetUserInfoByIdAsync(string[]? userIds)
    {
        if (userIds is not { Length: > 0 })
        {
            CommonDataSDKLog.Error(TAG, NoUserId);
            return null;
        }

        var result = new Dictionary<string, UserInfo>();
        var toFetch = new List<string>();
        foreach (string userId in userIds)
        {
            if (string.IsNullOrEmpty(userId))
                CommonDataSDKLog.Error(TAG, NoUserId);
            else if (cache.TryGetValue(userId, out UserInfo? cached))
                result.TryAdd(userId, cached);
            else if (CommonDataDBManager.Instance.GetUserData(userId) is { lastUpdateTime: > 0 } stored)
                result.TryAdd(userId, stored);
            else if (!toFetch.Contains(userId))
                toFetch.Add(userId);
        }

        if (toFetch.Count == 0)
            return result;
        foreach (UserInfo? fetched in (await GetUserInfoReq(filterRequestIng: false, [.. toFetch]))?.Values ?? Enumerable.Empty<UserInfo>())
        {
            if (string.IsNullOrEmpty(fetched?.userId))
                continue;
            if (result.ContainsKey(fetched.userId))
                CommonDataSDKLog.Error(TAG, "请求出现了重复userid!");
            result[fetched.userId] = fetched;
        }

        return result;
    }

    /// <summary>
    /// Fetches records, caches and stores them, and invokes the update callbacks. <paramref name="filterRequestIng"/> skips ids that are already
    /// being fetched. The result is null if nothing was fetched. The task faults if the request fails or the reply isn't JSON.
    /// </summary>
    public async Task<Dictionary<string, UserInfo>?> GetUserInfoReq(bool filterRequestIng, string[] userIds)
    {
        string[] wanted = [.. userIds.Distinct().Where(id => !filterRequestIng || !requesting.Contains(id))];
        if (wanted.Length == 0)
            return null;

        requesting.UnionWith(wanted);
        try
        {
            // A configuration on its way brings the service's address and the secret that signs the request.
            await ConfigManager.Instance.Loading;
            string body = Json.Write(new GetUserReq { appId = CommonDataSDK.AppId, userIdList = wanted });
            if (await Post(HttpDefine.USERINFO_GET_LIST, body) is not { } reply)
                return null;
            CommonDataSDKLog.Log(TAG, "请求用户数据=====：" + Secrets.Mask(reply));
            HttpResList? result = Json.ReadReceived<HttpResList>(reply, JsonStyle.Members);
            if (result is { Valid: true, data.Count: > 0 })
                return await Merge(result.data, wanted) ? result.data : null;

            bool isEmpty = result is { Valid: true, data: not null };
            CommonDataSDKLog.Error(TAG, $"GetUserInfoReq error : {(isEmpty ? "count = 0!  " : "")}url={HttpDefine.USERINFO_GET_LIST} , " +
                $"sourceString = {result?.sourceString},errCode={result?.code},message={result?.message}");
            if (!isEmpty)
                CommonDataSDKLog.WarnOfService(HttpDefine.USERINFO_GET_LIST, reply);
            else
                Array.ForEach(wanted, id => CommonDataSDKLog.Log(TAG, "id: " + id));

            return null;
        }
        finally
        {
            // Not before the callbacks have run: one that looks up a user whom the service left out would start the next request.
            requesting.ExceptWith(wanted);
        }
    }

    public string GetUserNameById(string? id) => GetUserInfoById4UI(id, containsAlliance: false)?.userName ?? "";

    public string GetUserNameByCache(string? userId)
    {
        if (!string.IsNullOrEmpty(userId))
            return cache.GetValueOrDefault(userId)?.userName ?? "";
        CommonDataSDKLog.Error(TAG, NoUserId);
        return "";
    }

    /// <summary>True if the account is on the most recently fetched list of destroyed accounts.</summary>
    public bool IsDestoryUser(string? userId)
    {
        if (!string.IsNullOrEmpty(userId))
            return destroyedAccounts.GetValueOrDefault(userId) == 1;
        CommonDataSDKLog.Error(TAG, "IsDestoryUser() err: userid is null!");
        return false;
    }

    /// <summary>Adds or replaces a cached record. The current player's is replaced only if <paramref name="overrideSelf"/> is true.</summary>
    public void UpdateUserInfoInMemory(UserInfo? userInfo, bool overrideSelf)
    {
        if (string.IsNullOrEmpty(userInfo?.userId))
            return;
        UserInfoExtend.HandleFromDb(userInfo);
        if (!cache.TryAdd(userInfo.userId, userInfo))
            ReplaceCached(userInfo, overrideSelf);
    }

    /// <summary>Replaces a record only if it is already cached, and the current player's only if <paramref name="overrideSelf"/> is true.</summary>
    public void UpdateUserInfoInMemoryDontAdd2Cache(UserInfo? userInfo, bool overrideSelf)
    {
        if (!string.IsNullOrEmpty(userInfo?.userId) && cache.ContainsKey(userInfo.userId))
            ReplaceCached(userInfo, overrideSelf);
    }

    private void ReplaceCached(UserInfo userInfo, bool overrideSelf)
    {
        if (userInfo.userId == GetCurrentUserId() && !overrideSelf)
            return;
        UserInfo cached = cache[userInfo.userId!];
        if (cached != userInfo)
            cached.dirty = true;
        cache[userInfo.userId!] = userInfo;
    }

    /// <summary>Returns the cached or stored record, or a placeholder with only the id.</summary>
    private UserInfo FindLocal(string userId, out Missing missing)
    {
        missing = Missing.Nothing;
        if (cache.TryGetValue(userId, out UserInfo? cached))
            return cached;
        if (CommonDataDBManager.Instance.GetUserData(userId) is not { } stored)
        {
            // Games look names up every frame. Users whom the service doesn't know, or can't answer for, are only retried now and then, in one request.
            if (Time.UnscaledNow >= nextRetry)
            {
                Fetch([.. lookedUp.Where(id => !cache.ContainsKey(id))]);
                lookedUp.Clear();
                nextRetry = Time.UnscaledNow + LookupRetrySeconds;
            }

            if (lookedUp.Add(userId))
                missing = Missing.Everything;
            return new UserInfo(userId);
        }

        if (stored.lastUpdateTime <= 0)
            missing = Missing.Details;
        // The next frame's lookup must not read the database again.
        cache.Add(userId, stored);
        return stored;
    }

    private void Fetch(List<string> userIds) => GetUserInfoReq(filterRequestIng: true, [.. userIds]).Forget();

    /// <summary>Caches, stores and publishes fetched users. Returns false if destroyed meanwhile, as the database may now be another player's.</summary>
    private async Task<bool> Merge(Dictionary<string, UserInfo> fetched, string[] wanted)
    {
        var updated = new List<UserInfo>(fetched.Count);
        Task lastWrite = Task.CompletedTask;
        foreach (UserInfo? user in fetched.Values)
        {
            if (string.IsNullOrEmpty(user?.userId))
                continue;
            UpdateUserInfoInMemory(user, overrideSelf: true);
            // Ends after the writes before it. Awaiting each would take a frame for every user.
            lastWrite = CommonDataDBManager.Instance.ReplaceOrInsertUserInfoAsync(user);
            updated.Add(user);
        }

        await lastWrite;
        if (dirty)
            return false;

        // Listeners look their users up again. After a reply without any of them, that would start the next request.
        if (updated.Exists(user => wanted.Contains(user.userId)))
            Publish(updated);
        return !dirty;
    }

    private void Publish(List<UserInfo> updated)
    {
        foreach (Action<List<UserInfo>> callbacks in OnUpdateUserHander.Values.ToArray())
        {
            Callbacks.Run(callbacks, (self: this, updated), static (callback, state) =>
            {
                // A callback that changes the user is the last one.
                if (!state.self.dirty)
                    callback([.. state.updated]);
            });
        }
    }

    private async Task SyncDestroyedAccounts()
    {
        string key = $"{CommonDataSDK.AppId}_{CommonDataSDK.UserId}_previousSyncTime";
        string body = Json.Write(new GetDestroyedReq { appId = CommonDataSDK.AppId });
        if (await Post(HttpDefine.GETDESTROYED_LIST, body) is not { } reply)
            return;
        Log.Info("获取用户注销列表返回数据：" + reply);
        if (Json.ReadReceived<HttpResGetDestroyListResponce>(reply, JsonStyle.Members) is { Valid: true, data: { } data })
        {
            SaveHelper.SetString(key, data.currentSyncTime.ToString(CultureInfo.InvariantCulture));
            destroyedAccounts = data.userList ?? destroyedAccounts;
        }

        await CommonDataDBManager.Instance.MarkDestroyed(destroyedAccounts);
        foreach (UserInfo user in cache.Values)
            user.destroyed = destroyedAccounts.GetValueOrDefault(user.userId!, user.destroyed);
    }

    /// <summary>Returns null if this manager is destroyed meanwhile: the reply is the last user's.</summary>
    private async Task<string?> Post(string url, string body)
    {
        string query = SignInfo.ConvertUrlParams(CommonDataSDK.AppId, DomainConfigV2.GetServerApiSecret(), CommonDataSDK.UserId, CommonDataSDK.ServerId);
        try
        {
            string reply = (await HttpHelper.PostText(url, query, body, urls: null, Ended)).text;
            if (dirty)
                return null;
            // An error message, or a page in place of the service. The caller throws as it reads it.
            if (!reply.StartsWith('{'))
                CommonDataSDKLog.WarnOfService(url, reply);
            return reply;
        }
        catch (OperationCanceledException) when (dirty)
        {
            return null;
        }
    }

    /// <summary>How much of a user's record has to be fetched from the service.</summary>
    private enum Missing
    {
        Nothing,
        Details,
        Everything,
    }

    [Serializable]
    public sealed class GetUserReq
    {
        public string? appId;
        public string[]? userIdList;
    }

    [Serializable]
    private sealed class GetDestroyedReq
    {
        public string? appId;
        // Always 0: each reply lists every destroyed account.
        public long previousSyncTime = 0;
    }
}
