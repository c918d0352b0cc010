using KXSDK.Common;

namespace KXSDK.Account;

/// <summary>An account elsewhere that is bound to the player's own.</summary>
public class SocialUser : KVObject
{
    public string? Id { get; set; }
    public string? Name { get; set; }
    public string? Email { get; set; }
    public string? Avatar { get; set; }
    public object? AccessToken { get; set; }

    /// <summary>Holds the access token: not for logs.</summary>
    public override string ToString() => $"SocialUser{{id={Id}, name={Name}, email={Email}, avatar={Avatar}, accessToken={AccessToken}}}";
}
