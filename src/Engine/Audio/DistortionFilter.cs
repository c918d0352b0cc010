using Engine.Scene;

namespace Engine.Audio;

/// <summary>Overdrives the emitters beside it.</summary>
public sealed class DistortionFilter : Component
{
    /// <summary>How much, from 0 to 1.</summary>
    public float Level { get; set; }
}
