namespace Tovin.Extension;

public interface IAudioEffectModifier
{
    /// <summary>Copies the values written through this proxy to a filter of the same type, and wraps that filter from then on.</summary>
    void TransferValueTo<T>(T? target) where T : Component;
}
