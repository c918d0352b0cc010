namespace KXSDK.Account;

/// <summary>A bound account of type <see cref="SocialType.WX"/>.</summary>
public class KXWxUser : SocialUser
{
    public string? UnionId { get; set; }
    public string? Openid { get; set; }
}
