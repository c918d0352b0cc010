using GAS.General;

namespace GAS;

/// <summary>Lets the engine's frames drive the ability system.</summary>
public class GasHost : StageBehaviour
{
    protected override void OnFrame()
    {
        GASTimer.UpdateCurrentFrameCount();
        GameplayAbilitySystem.GAS.Tick();
    }

    protected override void OnDestroyed() => GameplayAbilitySystem.GAS.ClearComponents();
}
