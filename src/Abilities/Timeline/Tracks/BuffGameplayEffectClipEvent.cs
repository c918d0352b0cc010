namespace GAS.Runtime;

[Stored]
public class BuffGameplayEffectClipEvent : ClipEventBase
{
    public BuffTarget buffTarget;
    public GameplayEffectAsset? gameplayEffect;
}

public enum BuffTarget
{
    Self = 0,
}
