namespace KXSDK;

/// <summary>Identifies this distribution of the game. The property names match the native side's JSON keys.</summary>
public class KXPackageInfo
{
    public KXPackageInfo() { }

    public KXPackageInfo(int gameId, int env, string region, string channel, string pkgId)
    {
        this.gameId = gameId;
        this.env = env;
        this.region = region;
        this.channel = channel;
        this.pkgId = pkgId;
    }

    public int gameId { get; set; }
    public int env { get; set; }
    public string? region { get; set; }
    public string? channel { get; set; }
    public string? pkgId { get; set; }

    public override string ToString() => $"KXPackageInfo{{gameId={gameId}, env={env}, region={region}, channel={channel}, pkgId={pkgId}}}";
}
