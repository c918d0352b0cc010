using Engine.Application;
using Engine.Scene;

namespace Engine.Particles;

/// <summary>The emitters that are active.</summary>
internal sealed class Emitters(Clocks clocks)
{
    // Its own numbers: effects must not change what the game throws.
    private readonly Random random = new(1);

    public CreationList<ParticleEmitter> List { get; } = new();

    public void Run()
    {
        for (int i = 0; i < List.Count; i++)
        {
            if (List[i] is { IsPendingDestroy: false } emitter)
                emitter.Step(clocks.Delta, random);
        }

        List.CloseHoles();
    }
}
