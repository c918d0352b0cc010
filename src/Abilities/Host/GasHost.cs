using GAS.General;

namespace GAS;

/// <summary>Ticks the ability system from the engine's frame loop.</summary>
public class GasHost : StageBehaviour
{
    protected override void OnFrame()
    {
        GASTimer.UpdateCurrentFrameCount();
        GameplayAbilitySystem.GAS.Tick();
    }

    protected override void OnDestroyed() => GameplayAbilitySystem.GAS.ClearComponents();
}
