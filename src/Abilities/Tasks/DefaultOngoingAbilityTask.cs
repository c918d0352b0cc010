namespace GAS.Runtime;

/// <summary>The no-op used when a clip names no task class.</summary>
public class DefaultOngoingAbilityTask : OngoingAbilityTask
{
    public override void OnStart(int startFrame) { }

    public override void OnEnd(int endFrame) { }

    public override void OnTick(int frameIndex, int startFrame, int endFrame) { }
}
