namespace Tovin.NuvoAudio.Runtime;

public static class ClipSelectionStrategyFactory
{
    private static readonly Dictionary<MulticlipsPlayMode, IClipSelectionStrategy> strategies = new()
    {
        [MulticlipsPlayMode.Single] = new SingleClipStrategy(),
        [MulticlipsPlayMode.Sequence] = new SequenceClipStrategy(),
        [MulticlipsPlayMode.Random] = new RandomClipStrategy(),
        [MulticlipsPlayMode.Shuffle] = new ShuffleClipStrategy(),
        [MulticlipsPlayMode.Chained] = new ChainedClipStrategy(),
        [MulticlipsPlayMode.Velocity] = new VelocityClipStrategy(),
    };

    /// <summary>An unknown mode gets the strategy of <see cref="MulticlipsPlayMode.Single"/>.</summary>
    public static IClipSelectionStrategy GetClipSelectionStrategy(MulticlipsPlayMode playMode) =>
        strategies.GetValueOrDefault(playMode) ?? strategies[MulticlipsPlayMode.Single];
}
