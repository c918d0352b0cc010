namespace Tovin.NuvoAudio;

public interface IRule
{
    PlaybackGroup.IsPlayableDelegate RuleMethod { get; }
}
