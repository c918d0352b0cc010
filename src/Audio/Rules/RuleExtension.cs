namespace Tovin.NuvoAudio;

public static class RuleExtension
{
    /// <summary>Accepts every play.</summary>
    public static readonly PlaybackGroup.IsPlayableDelegate EmptyRuleMethod = static (_, _) => true;
}
