using Engine.Application;
using KXSDK.Common;

namespace KXSDK;

/// <summary>The player's in-game profile, which the game passes to the SDK.</summary>
public class KXPlayer : KVObject
{
    private static readonly Lock creation = new();
    private static volatile KXPlayer? current;

    private string serverId = "1";

    static KXPlayer() => App.Ended += static () => current = null;

    /// <summary>The shared instance, created on first use.</summary>
    public static KXPlayer Instance
    {
        get
        {
            if (current is { } present)
                return present;
            lock (creation)
                return current ??= new KXPlayer();
        }
    }

    public string? PlayerId { get; set; }
    public string? PlayerName { get; set; }

    /// <summary>The id of the player's server. Setting null or an empty string is ignored.</summary>
    public string ServerId
    {
        get => serverId;
        set => serverId = string.IsNullOrEmpty(value) ? serverId : value;
    }

    public string? Level { get; set; }
    public string? VipLevel { get; set; }
    public string? CastleLevel { get; set; }
    public long CreateTime { get; set; }
}
