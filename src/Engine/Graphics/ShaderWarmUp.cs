using Engine.Scene;

namespace Engine.Graphics;

/// <summary>Shader variants that are wanted soon.</summary>
public sealed class ShaderWarmUp : EngineObject
{
    internal ShaderWarmUp() { }

    /// <summary>Compiles them now, so that no later frame waits for one.</summary>
    public void WarmUp() { }
}
