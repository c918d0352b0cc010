using Engine.Application;
using Engine.Scene;

namespace Engine.Particles;

/// <summary>Simulates the active particle emitters once a frame.</summary>
internal sealed class Emitters(Clocks clocks)
{
    // A separate generator, so that effects don't disturb the game's random sequence.
    private readonly Random random = new(1);

    public CreationList<ParticleEmitter> List { get; } = new();

    public void Run()
    {
        for (int i = 0; i < List.Count; i++)
        {
            if (List[i].OrNull() is { } emitter)
                emitter.Step(clocks.Delta, random);
        }

        List.Compact();
    }
}
