using Engine.Rendering;

namespace Engine.Particles;

/// <summary>Lets many small pictures fly.</summary>
public sealed class ParticleEmitter : Renderer
{
    /// <summary>How long one round of emission takes, in seconds.</summary>
    public float Duration { get; set; } = 5;

    /// <summary>How long a particle lives, in seconds.</summary>
    public float Lifetime { get; set; } = 5;

    /// <summary>Multiplies the lifetime.</summary>
    public float LifetimeFactor { get; set; } = 1;

    /// <summary>How many come in a second.</summary>
    public float Rate { get; set; } = 10;

    /// <summary>How fast they begin.</summary>
    public float StartSpeed { get; set; } = 5;

    /// <summary>How big they begin.</summary>
    public float StartSize { get; set; } = 1;

    /// <summary>How fast they fall, as a share of the usual gravity.</summary>
    public float Gravity { get; set; }

    /// <summary>How many come at the start of each round.</summary>
    public int Burst { get; set; }

    /// <summary>How many there are at most.</summary>
    public int MaxParticles { get; set; } = 1000;

    /// <summary>Whether the emission begins again at its end.</summary>
    public bool Loops { get; set; } = true;

    /// <summary>Whether it plays as soon as it is active.</summary>
    public bool PlaysOnActivation { get; set; } = true;

    /// <summary>Whether particles stay behind when the emitter moves.</summary>
    public bool WorldSpace { get; set; }

    /// <summary>Where they begin and whereto they fly.</summary>
    public EmitterShape Shape { get; set; }

    /// <summary>The size of that shape.</summary>
    public float ShapeRadius { get; set; } = 1;

    /// <summary>Half the opening of a cone, in degrees.</summary>
    public float ShapeAngle { get; set; } = 25;

    /// <summary>The colour that they begin with.</summary>
    public Color StartColor { get; set; } = new(1, 1, 1, 1);

    /// <summary>Multiplies the colour over a particle's life.</summary>
    public Gradient? ColorOverLife { get; set; }

    /// <summary>Multiplies the size over a particle's life.</summary>
    public Curve? SizeOverLife { get; set; }

    /// <summary>Begins, unless it runs.</summary>
    public void Play(bool below = true) { }

    /// <summary>Ends the emission; clears the particles away or lets them live on.</summary>
    public void Stop(bool clear, bool below = true) { }

    /// <summary>Whether it still emits or particles are left.</summary>
    public bool IsLiving(bool below = true) => false;
}

/// <summary>Where particles begin.</summary>
public enum EmitterShape
{
    /// <summary>At one point, in all directions.</summary>
    Point,
    /// <summary>In a ball, outwards.</summary>
    Sphere,
    /// <summary>On a disc, forward and outwards.</summary>
    Cone,
    /// <summary>In a box, forward.</summary>
    Box,
}
