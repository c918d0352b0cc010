using KXSDK.Common;

namespace KXSDK.Account;

/// <summary>A third-party account that is bound to the player's account.</summary>
public class SocialUser : KVObject
{
    public string? Id { get; set; }
    public string? Name { get; set; }
    public string? Email { get; set; }
    public string? Avatar { get; set; }
    public object? AccessToken { get; set; }

    /// <summary>Includes the access token, so don't log the result.</summary>
    public override string ToString() => $"SocialUser{{id={Id}, name={Name}, email={Email}, avatar={Avatar}, accessToken={AccessToken}}}";
}
