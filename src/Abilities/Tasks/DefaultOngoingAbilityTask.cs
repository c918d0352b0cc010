namespace GAS.Runtime;

/// <summary>Does nothing.</summary>
public class DefaultOngoingAbilityTask : OngoingAbilityTask
{
    public override void OnStart(int startFrame) { }

    public override void OnEnd(int endFrame) { }

    public override void OnTick(int frameIndex, int startFrame, int endFrame) { }
}
