using System.Globalization;
using KXSDK.Common;
using KXSDK.Internal;

namespace KXSDK.Account;

/// <summary>A logged-in account. Deliberately not a C# record, whose ToString would expose the token.</summary>
public class KXUser : KVObject
{
    private Dictionary<string, SocialUser>? binds;

    /// <summary>The complete user data from the native side, as JSON. It includes the token, so don't log it.</summary>
    public string? RawData { get; set; }
    public long UserId { get; set; }
    public string? Token { get; set; }
    public long Timeout { get; set; }
    public AccountStatus Status { get; set; }
    public bool IsNew { get; set; }
    public long ServerTs { get; set; }
    public long LastRevokeTs { get; set; }
    public LoginType LoginType { get; set; }

    /// <summary>The bound third-party accounts, keyed by their numeric bind type.</summary>
    public Dictionary<string, SocialUser> Binds
    {
        get => binds ??= [];
        set => binds = value;
    }

    /// <summary>Fills this user from the native side's data and returns it; returns null for null. Throws if a member is malformed.</summary>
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

        long? NumberOf(string key) => dict.ContainsKey(key) ? long.Parse(KXJson.RequiredString(dict, key), CultureInfo.InvariantCulture) : null;
    }

    /// <summary>Returns the bound account of this type, or null.</summary>
    public SocialUser? GetBindInfo(SocialType type) => Binds.GetValueOrDefault(BindKey(type));

    public bool IsBound(SocialType type) => Binds.ContainsKey(BindKey(type));

    // The native side's bind types may be numbered differently from SocialType.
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
