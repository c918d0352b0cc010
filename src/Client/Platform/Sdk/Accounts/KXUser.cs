using System.Globalization;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Account;

/// <summary>A signed-in account. A plain class and no record: its text form must not show the token.</summary>
public class KXUser : KVObject
{
    private Dictionary<string, SocialUser>? binds;

    /// <summary>All that the native side sent, as JSON.</summary>
    public string? RawData { get; set; }
    public long UserId { get; set; }
    public string? Token { get; set; }
    public long Timeout { get; set; }
    public AccountStatus Status { get; set; }
    public bool IsNew { get; set; }
    public long ServerTs { get; set; }
    public long LastRevokeTs { get; set; }
    public LoginType LoginType { get; set; }

    /// <summary>The bound accounts by the number of their kind.</summary>
    public Dictionary<string, SocialUser> Binds
    {
        get => binds ??= [];
        set => binds = value;
    }

    /// <summary>Fills this user with what the native side sent; null without anything. A member that can't be read is an error.</summary>
    public KXUser? ToObject(Dictionary<string, object?>? dict)
    {
        if (dict == null)
            return null;
        RawData = KXJson.Write(dict);
        UserId = NumberOf("userId") ?? UserId;
        Token = TextOf(dict, "token") ?? Token;
        Timeout = NumberOf("tokenTimeout") ?? Timeout;
        if (dict.TryGetValue("status", out object? status))
            Status = KXJson.ReadEnum<AccountStatus>(status);
        IsNew = dict.GetValueOrDefault("isNew") as bool? ?? IsNew;
        ServerTs = NumberOf("serverTs") ?? ServerTs;
        LastRevokeTs = NumberOf("lastRevokeTs") ?? LastRevokeTs;
        if (dict.TryGetValue("loginType", out object? loginType))
            LoginType = KXJson.ReadEnum<LoginType>(loginType);
        foreach (object? bind in dict.GetValueOrDefault("binds") as List<object?> ?? [])
        {
            if (bind is Dictionary<string, object?> members)
                AddBind(members);
        }

        return this;

        long? NumberOf(string key) => dict.ContainsKey(key) ? long.Parse(KXJson.Demand(dict, key), CultureInfo.InvariantCulture) : null;
    }

    /// <summary>The bound account of a kind, or null.</summary>
    public SocialUser? GetBindInfo(SocialType type) => Binds.GetValueOrDefault(BindKey(type));

    public bool IsBound(SocialType type) => Binds.ContainsKey(BindKey(type));

    // The native side may number the kinds of its answers differently.
    private static string BindKey(SocialType type) => KXInternal.Platform.SocialType2BindType(type).ToString(CultureInfo.InvariantCulture);

    private void AddBind(Dictionary<string, object?> members)
    {
        SocialType type = members.TryGetValue("bindType", out object? kind) ? KXJson.ReadEnum<SocialType>(kind) : 0;
        SocialUser user = type == SocialType.WX
            ? new KXWxUser { UnionId = TextOf(members, "unionId"), Openid = TextOf(members, "openid") }
            : new SocialUser();
        user.Id = TextOf(members, "id");
        user.Name = TextOf(members, "name");
        user.Email = TextOf(members, "email");
        user.Avatar = TextOf(members, "avatar");
        user.AccessToken = members.GetValueOrDefault("accessToken");
        Binds.Add(((int)type).ToString(CultureInfo.InvariantCulture), user);
    }

    private static string? TextOf(Dictionary<string, object?> members, string key) => KXJson.Text(members.GetValueOrDefault(key));
}
