using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;

namespace Engine.Particles;

/// <summary>Emits, simulates and renders particles as camera-facing quads.</summary>
public sealed class ParticleEmitter : Renderer
{
    // A looping emitter with a near-zero duration would otherwise stall the frame.
    private const float MinCycleSeconds = 0.001f;

    private const float EarthGravity = 9.81f;

    private static readonly VertexLayout layout = new(24,
        new(VertexAttribute.Position, VertexFormat.Float3, 0),
        new(VertexAttribute.Uv0, VertexFormat.Float2, 12),
        new(VertexAttribute.Color, VertexFormat.Color32, 20));

    private readonly List<Particle> particles = [];
    // Reused by All, so that playing and stopping allocate nothing.
    private readonly List<ParticleEmitter> group = [];
    private Vertex[] vertices = [];
    private Geometry? geometry;
    private int indexed;
    private float time, pendingParticles;
    private bool isEmitting;
    // The emitter's position in the frame before, if it was emitting, and its velocity since then.
    private Vector3? before;
    private Vector3 motion;
    private Box? extent;

    /// <summary>The length of one emission cycle, in seconds. Infinity or NaN never ends the cycle.</summary>
    public float Duration { get; set; } = 5;

    /// <summary>How long a particle lives, in seconds. NaN and infinity act as 0.</summary>
    public float Lifetime { get; set; } = 5;

    /// <summary>A multiplier for <see cref="Lifetime"/>, applied to new particles.</summary>
    public float LifetimeFactor { get; set; } = 1;

    /// <summary>The number of particles emitted per second. NaN and infinity act as 0.</summary>
    public float Rate { get; set; } = 10;

    /// <summary>The initial speed of a particle, in units per second.</summary>
    public float StartSpeed { get; set; } = 5;

    /// <summary>The initial width and height of a particle.</summary>
    public float StartSize { get; set; } = 1;

    /// <summary>The downward acceleration, as a multiple of Earth's gravity.</summary>
    public float Gravity { get; set; }

    /// <summary>The number of particles emitted at once at the start of each cycle.</summary>
    public int Burst { get; set; }

    /// <summary>The maximum number of live particles; no more are emitted at the limit.</summary>
    public int MaxParticles { get; set; } = 1000;

    /// <summary>Whether the emission cycle repeats.</summary>
    public bool Loops { get; set; } = true;

    /// <summary>Whether the emitter starts playing whenever it becomes active.</summary>
    public bool PlaysOnActivation { get; set; } = true;

    /// <summary>Whether particles are simulated in world space, so that they stay behind when the emitter moves.</summary>
    public bool WorldSpace { get; set; }

    /// <summary>The shape that determines the particles' start positions and directions.</summary>
    public EmitterShape Shape { get; set; }

    /// <summary>The radius of the sphere or of the cone's base, or half the edge length of the box.</summary>
    public float ShapeRadius { get; set; } = 1;

    /// <summary>The cone's half angle, in degrees.</summary>
    public float ShapeAngle { get; set; } = 25;

    /// <summary>The initial colour of a particle.</summary>
    public Color StartColor { get; set; } = new(1, 1, 1, 1);

    /// <summary>A colour multiplier over a particle's normalized age (0 to 1); null for none.</summary>
    public Gradient? ColorOverLife { get; set; }

    /// <summary>A size multiplier over a particle's normalized age (0 to 1); null for none.</summary>
    public Curve? SizeOverLife { get; set; }

    internal int Count => particles.Count;

    /// <summary>Starts emitting, unless already emitting or inactive. With <paramref name="below"/>, also starts the emitters of descendants.</summary>
    public void Play(bool below = true)
    {
        foreach (ParticleEmitter emitter in All(below))
        {
            if (emitter.isEmitting || !emitter.IsActive)
                continue;
            emitter.isEmitting = true;
            emitter.time = 0;
            emitter.pendingParticles = 0;
            emitter.before = null;
        }
    }

    /// <summary>Stops emitting; <paramref name="clear"/> also removes the live particles. With <paramref name="below"/>, includes descendants.</summary>
    public void Stop(bool clear, bool below = true)
    {
        foreach (ParticleEmitter emitter in All(below))
        {
            emitter.isEmitting = false;
            if (clear)
                emitter.Clear();
        }
    }

    /// <summary>Whether the emitter is emitting or has live particles. With <paramref name="below"/>, includes descendants.</summary>
    public bool IsLiving(bool below = true)
    {
        if (!below)
        {
            ThrowIfDestroyed();
            return isEmitting || particles.Count > 0;
        }

        foreach (ParticleEmitter emitter in All(below))
        {
            if (emitter.isEmitting || emitter.particles.Count > 0)
                return true;
        }

        return false;
    }

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        Module<Emitters>.Current.List.Add(this);
        if (PlaysOnActivation)
            Play(below: false);
    }

    internal override void SwitchedOff()
    {
        base.SwitchedOff();
        Module<Emitters>.Current.List.Remove(this);
        isEmitting = false;
        Clear();
    }

    internal override void Ended() => geometry?.Dispose();

    internal override Material? MaterialAt(int i) => base.MaterialAt(i) is { } own ? own : Module<GraphicsState>.Current.MaterialOf("Stage/Effect");

    private protected override Box? LocalBounds => extent;

    internal void Step(float seconds, Random random)
    {
        if (seconds <= 0 || !isEmitting && particles.Count == 0)
            return;
        Vector3 gravity = new(0, -EarthGravity * Numbers.FiniteOrZero(Gravity), 0);
        if (!WorldSpace && Gravity != 0)
            gravity = Transform.WorldToLocal.TransformVector(gravity);
        Age(seconds, gravity);
        if (isEmitting)
        {
            Vector3 here = Transform.Position;
            motion = (here - (before ?? here)) / seconds;
            before = here;
            Emit(seconds, gravity, random);
        }

        UpdateBounds();
    }

    internal override bool TryGetDrawItem(in CameraView view, out DrawItem item)
    {
        item = default;
        if (particles.Count == 0)
            return false;
        geometry ??= new(layout);
        if (vertices.Length < particles.Count * 4)
            vertices = new Vertex[particles.Capacity * 4];
        Matrix4 place = WorldSpace ? Matrix4.Identity : Transform.LocalToWorld;
        float scale = WorldSpace ? 1 : Largest(Transform.WorldScale);
        // Billboards: span each quad with the camera's axes.
        Vector3 right = view.Camera.Transform.Right, up = view.Camera.Transform.Up;
        for (int i = 0; i < particles.Count; i++)
        {
            Particle particle = particles[i];
            float life = particle.Age / particle.Life, half = SizeOf(particle) * scale * 0.5f;
            Color color = particle.Color;
            if (ColorOverLife?.At(life) is { } tint)
                color = new(color.R * tint.R, color.G * tint.G, color.B * tint.B, color.A * tint.A);
            Color32 drawn = color.To32();
            Vector3 center = place.Point(particle.Position), x = right * half, y = up * half;
            vertices[i * 4] = new(center - x - y, new(0, 0), drawn);
            vertices[i * 4 + 1] = new(center - x + y, new(0, 1), drawn);
            vertices[i * 4 + 2] = new(center + x + y, new(1, 1), drawn);
            vertices[i * 4 + 3] = new(center + x - y, new(1, 0), drawn);
        }

        geometry.WriteVertices<Vertex>(0, vertices.AsSpan(0, particles.Count * 4));
        WriteIndices(geometry);
        item = new() { Geometry = geometry, Material = null!, IndexCount = particles.Count * 6 };
        return true;
    }

    private static float Largest(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        return Math.Max(scale.X, Math.Max(scale.Y, scale.Z));
    }

    private float SizeOf(in Particle particle) => particle.Size * (SizeOverLife?.At(particle.Age / particle.Life) ?? 1);

    private List<ParticleEmitter> All(bool below)
    {
        ThrowIfDestroyed();
        group.Clear();
        if (below)
            SceneObject.GetAllBelow(group, inactive: true);
        else
            group.Add(this);
        return group;
    }

    private void Clear()
    {
        particles.Clear();
        extent = null;
    }

    private void Age(float seconds, Vector3 gravity)
    {
        Span<Particle> all = CollectionsMarshal.AsSpan(particles);
        int kept = 0;
        for (int i = 0; i < all.Length; i++)
        {
            all[i].Move(seconds, gravity);
            if (all[i].Age < all[i].Life)
                all[kept++] = all[i];
        }

        particles.RemoveRange(kept, particles.Count - kept);
    }

    private void Emit(float seconds, Vector3 gravity, Random random)
    {
        float left = seconds, rate = Math.Max(0, Numbers.FiniteOrZero(Rate));
        float cycle = !float.IsFinite(Duration) ? float.PositiveInfinity : Duration > 0 ? Math.Max(Duration, MinCycleSeconds) : 0;
        while (left > 0 && isEmitting)
        {
            if (time == 0)
                Add(Burst, left, 0, gravity, random);
            float part = Math.Min(left, Math.Max(0, cycle - time));
            left -= part;
            time += part;
            pendingParticles += part * rate;
            float due = MathF.Floor(pendingParticles);
            pendingParticles -= due;
            if (due > 0)
                Add(due, left + pendingParticles / rate, 1 / rate, gravity, random);
            if (time < cycle)
                return;
            isEmitting = Loops && cycle > 0;
            time = 0;
        }
    }

    /// <summary>Spawns particles, oldest first, as many as still live and fit in. Their ages make a stream evenly spaced at any frame rate.</summary>
    /// <param name="youngest">The age of the last particle, in seconds.</param>
    /// <param name="interval">The difference in age between two particles.</param>
    private void Add(float count, float youngest, float interval, Vector3 gravity, Random random)
    {
        float life = Numbers.FiniteOrZero(Lifetime * LifetimeFactor);
        if (youngest >= life)
            return;
        // Skip those that have already died: at a huge rate, they are too many to count down.
        if (interval > 0)
            count = Math.Min(count, MathF.Ceiling((life - youngest) / interval));
        for (; count > 0 && particles.Count < MaxParticles; count--)
            Add(youngest + (count - 1) * interval, life, gravity, random);
    }

    private void Add(float age, float life, Vector3 gravity, Random random)
    {
        var (position, direction) = Start(random);
        Vector3 velocity = direction * StartSpeed;
        float size = StartSize;
        if (WorldSpace)
        {
            Matrix4 place = Transform.LocalToWorld;
            // Spread along the way, or a fast emitter would leave a dotted trail.
            position = place.Point(position) - motion * age;
            velocity = place.TransformVector(velocity);
            size *= Largest(Transform.WorldScale);
        }

        var particle = new Particle { Position = position, Velocity = velocity, Life = life, Size = size, Color = StartColor };
        particle.Move(age, gravity);
        particles.Add(particle);
    }

    private (Vector3 Position, Vector3 Direction) Start(Random random)
    {
        switch (Shape)
        {
            case EmitterShape.Sphere:
                Vector3 outward = RandomDirection(random);
                return (outward * (ShapeRadius * MathF.Cbrt(random.NextSingle())), outward);
            case EmitterShape.Cone:
                var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
                float part = MathF.Sqrt(random.NextSingle());
                Vector3 side = new(cos, sin, 0);
                var (lean, ahead) = MathF.SinCos(ShapeAngle * (MathF.PI / 180) * part);
                return (side * (ShapeRadius * part), side * lean + Vector3.UnitZ * ahead);
            case EmitterShape.Box:
                return (new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * (2 * ShapeRadius), Vector3.UnitZ);
            default:
                return (default, RandomDirection(random));
        }
    }

    private static Vector3 RandomDirection(Random random)
    {
        float z = random.NextSingle() * 2 - 1, around = MathF.Sqrt(Math.Max(0, 1 - z * z));
        var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
        return new(cos * around, sin * around, z);
    }

    private void UpdateBounds()
    {
        if (particles.Count == 0)
        {
            extent = null;
            return;
        }

        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        float size = 0;
        foreach (ref readonly Particle particle in CollectionsMarshal.AsSpan(particles))
        {
            low = Vector3.Min(low, particle.Position);
            high = Vector3.Max(high, particle.Position);
            size = Math.Max(size, SizeOf(particle));
        }

        Box box = Box.Between(low - new Vector3(size), high + new Vector3(size));
        if (WorldSpace)
            box = box.Transformed(Transform.WorldToLocal);

        extent = box;
    }

    private void WriteIndices(Geometry geometry)
    {
        if (indexed >= particles.Count)
            return;
        indexed = particles.Capacity;
        var indices = new int[indexed * 6];
        for (int i = 0; i < indexed; i++)
            ((ReadOnlySpan<int>)[i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3]).CopyTo(indices.AsSpan(i * 6));
        geometry.WriteIndices(0, indices);
    }

    private struct Particle
    {
        public Vector3 Position, Velocity;
        public float Age, Life, Size;
        public Color Color;

        public void Move(float seconds, Vector3 gravity)
        {
            Age += seconds;
            Position += Velocity * seconds + gravity * (0.5f * seconds * seconds);
            Velocity += gravity * seconds;
        }
    }

    private readonly record struct Vertex(Vector3 Position, Vector2 Uv, Color32 Color);
}

/// <summary>The region in which particles spawn, and their initial direction.</summary>
public enum EmitterShape
{
    /// <summary>From a single point, in all directions.</summary>
    Point,
    /// <summary>From inside a sphere, moving outwards.</summary>
    Sphere,
    /// <summary>From a disc, moving along +z and spreading outwards.</summary>
    Cone,
    /// <summary>From inside a cube, moving along +z.</summary>
    Box,
}
