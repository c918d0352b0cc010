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
        (emitter.Duration, emitter.Lifetime, emitter.Rate, emitter.Burst, emitter.Loops) = (1, 0.5f, 10, 3, false);
        return emitter;
    }

    [Fact]
    public void It_lives_from_the_start_until_the_last_particle_is_gone()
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
    public void A_loop_of_next_to_no_time_lets_the_frame_end()
    {
        using var host = new HeadlessHost();
        var emitter = new SceneObject("spark").Add<ParticleEmitter>();
        emitter.Duration = 1e-12f;
        emitter.Loops = true;
        host.Step(frames: 3);
        Assert.True(emitter.IsLiving());
    }

    [Fact]
    public void What_stands_below_follows_unless_told_otherwise()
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
    public void Particles_follow_the_scale_and_perhaps_the_emitter(bool worldSpace)
    {
        using var host = new HeadlessHost();
        ParticleEmitter emitter = Make();
        (emitter.WorldSpace, emitter.Shape, emitter.ShapeRadius, emitter.StartSpeed, emitter.StartSize, emitter.Rate, emitter.Burst, emitter.Lifetime) = (worldSpace, EmitterShape.Box, 0, 1, 0, 0, 1, 10);
        emitter.Transform.LocalScale = new(3);
        emitter.SceneObject.Active = true;
        host.Step(0.5f);
        emitter.Transform.Position = new(10, 0, 0);
        host.Step(0.5f);
        Assert.Equal(3, emitter.Bounds.Center.Z, 4);
        Assert.Equal(worldSpace ? 0 : 10, emitter.Bounds.Center.X, 4);
    }

    [Fact]
    public void They_are_drawn_facing_the_camera()
    {
        using var host = new HeadlessHost(new() { Width = 64, Height = 64 }, drawing: true);
        Camera camera = new SceneObject("camera") { Tag = "MainCamera" }.Add<Camera>();
        camera.Transform.Position = new(-5, 0, 0);
        camera.Transform.Forward = Vector3.UnitX;
        ParticleEmitter emitter = Make();
        (emitter.StartSpeed, emitter.Rate, emitter.Burst, emitter.Lifetime, emitter.StartSize, emitter.StartColor) = (0, 0, 1, 10, 2, new(1, 0, 0, 1));
        emitter.SceneObject.Active = true;
        host.Step();
        Color32[] picture = host.Picture().Read();
        Assert.Equal(new Color32(255, 0, 0), picture[32 * 64 + 32]);
        Assert.NotEqual(new Color32(255, 0, 0), picture[2 * 64 + 2]);
        Assert.Empty(host.Entries);
    }
}
