using Engine.Hosting;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;

namespace Engine.Tests.Particles;

public sealed class ParticleTests
{
    private static ParticleEmitter Make(Transform? parent = null)
    {
        var o = new SceneObject("effect", parent) { Active = false };
        ParticleEmitter emitter = o.Add<ParticleEmitter>();
        emitter.Duration = 1;
        emitter.Lifetime = 0.5f;
        emitter.Rate = 10;
        emitter.Burst = 3;
        emitter.Loops = false;
        return emitter;
    }

    [Fact]
    public void IsLiving_is_true_from_Play_until_the_last_particle_expires()
    {
        using var host = new HeadlessHost();
        ParticleEmitter emitter = Make();
        Assert.False(emitter.IsLiving());
        emitter.SceneObject.Active = true;
        Assert.True(emitter.IsLiving());
        host.Step(0.25f);
        Assert.Equal(5, emitter.Count);
        emitter.Play();
        host.Step(0.25f, 4);
        Assert.True(emitter.IsLiving());
        host.Step(0.25f);
        Assert.False(emitter.IsLiving());

        emitter.Play();
        host.Step(0.1f);
        emitter.Stop(clear: false);
        Assert.True(emitter.IsLiving());
        emitter.Stop(clear: true);
        Assert.False(emitter.IsLiving());
        emitter.Play();
        host.Step(0.1f);
        emitter.SceneObject.Active = false;
        Assert.False(emitter.IsLiving());
    }

    [Fact]
    public void A_near_zero_loop_duration_does_not_hang_the_frame()
    {
        using var host = new HeadlessHost();
        var emitter = new SceneObject("spark").Add<ParticleEmitter>();
        emitter.Duration = 1e-12f;
        emitter.Loops = true;
        host.Step(frames: 3);
        Assert.True(emitter.IsLiving());
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    [InlineData(1e30f)]
    public void One_frame_with_an_absurd_value_neither_ends_an_emitter_nor_fills_it(float value)
    {
        using var host = new HeadlessHost();
        foreach (Action<ParticleEmitter, float> set in new Action<ParticleEmitter, float>[]
        {
            static (emitter, value) => emitter.Rate = value,
            static (emitter, value) => emitter.Duration = value,
            static (emitter, value) => emitter.Lifetime = value,
            static (emitter, value) => emitter.Gravity = value,
        })
        {
            ParticleEmitter emitter = new SceneObject("fire").Add<ParticleEmitter>();
            emitter.Lifetime = 1;
            host.Step();
            set(emitter, value);
            host.Step();
            (emitter.Rate, emitter.Duration, emitter.Lifetime, emitter.Gravity) = (10, 5, 1, 0);
            host.Step(frames: 120);
            Assert.InRange(emitter.Count, 9, value == 1e30f ? 1000 : 11);
        }
    }

    [Fact]
    public void Play_and_Stop_include_child_emitters_by_default()
    {
        using var host = new HeadlessHost();
        ParticleEmitter emitter = Make(), child = Make(emitter.Transform);
        emitter.PlaysOnActivation = child.PlaysOnActivation = false;
        child.SceneObject.Active = emitter.SceneObject.Active = true;
        emitter.Play(below: false);
        Assert.False(child.IsLiving());
        emitter.Play();
        Assert.True(child.IsLiving());
        emitter.Stop(clear: true, below: false);
        Assert.True(emitter.IsLiving());
        Assert.False(emitter.IsLiving(below: false));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Particles_are_scaled_and_follow_the_emitter_only_in_local_space(bool worldSpace)
    {
        using var host = new HeadlessHost();
        ParticleEmitter emitter = Make();
        emitter.WorldSpace = worldSpace;
        emitter.Shape = EmitterShape.Box;
        emitter.ShapeRadius = 0;
        emitter.StartSpeed = 1;
        emitter.StartSize = 0;
        emitter.Rate = 0;
        emitter.Burst = 1;
        emitter.Lifetime = 10;
        emitter.Transform.LocalScale = new(3);
        emitter.SceneObject.Active = true;
        host.Step(0.5f);
        emitter.Transform.Position = new(10, 0, 0);
        host.Step(0.5f);
        Assert.Equal(3, emitter.Bounds.Center.Z, 4);
        Assert.Equal(worldSpace ? 0 : 10, emitter.Bounds.Center.X, 4);

        // A stream lies all along the way.
        (emitter.Burst, emitter.Rate, emitter.Duration) = (0, 10, 2);
        emitter.Stop(clear: true);
        emitter.Play();
        host.Step(0.05f);
        emitter.Transform.Position = new(20, 0, 0);
        host.Step(1);
        Assert.Equal(worldSpace ? 15 : 20, emitter.Bounds.Center.X, 4);
    }

    [Fact]
    public void Particles_are_drawn_facing_the_camera()
    {
        using var host = new HeadlessHost(new() { Width = 64, Height = 64 }, drawing: true);
        Camera camera = new SceneObject("camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(-5, 0, 0);
        camera.Transform.Forward = Vector3.UnitX;
        ParticleEmitter emitter = Make();
        emitter.StartSpeed = 0;
        emitter.Rate = 0;
        emitter.Burst = 1;
        emitter.Lifetime = 10;
        emitter.StartSize = 2;
        emitter.StartColor = new(1, 0, 0, 1);
        emitter.SceneObject.Active = true;
        host.Step();
        Color32[] picture = host.Picture().Read();
        Assert.Equal(new Color32(255, 0, 0), picture[32 * 64 + 32]);
        Assert.NotEqual(new Color32(255, 0, 0), picture[2 * 64 + 2]);

        // A particle that has grown is still drawn when its centre is out of view.
        emitter.SizeOverLife = new Curve(new CurveKey(0, 10));
        emitter.Transform.Position = new(0, 0, 8);
        host.Step();
        Assert.Equal(new Color32(255, 0, 0), host.Picture().Read()[32 * 64 + 32]);
        Assert.Empty(host.Entries);
    }
}
