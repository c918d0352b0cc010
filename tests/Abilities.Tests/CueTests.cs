using Engine.Audio;
using Engine.Particles;
using Engine.Rendering;
using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class CueTests
{
    [Fact]
    public void Null_cue_lists_play_nothing()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InstantGameplayEffectData("hit") { CueOnExecute = null! }));
        Assert.NotNull(entity.ApplyGameplayEffectToSelf(new GameplayEffect(new DurationalGameplayEffectData("buff", 0, 1)
        {
            CueOnAdd = null!,
            CueOnActivate = null!,
            CueOnDeactivate = null!,
            CueOnRemove = null!,
            CueDurational = null!,
        })));
        host.Step(1, 3);
        Assert.Empty(entity.GameplayEffectContainer.GameplayEffects());
        Assert.Empty(host.Entries);
    }

    [Theory]
    [InlineData(true, 5, 1)]
    [InlineData(false, 0, 1)]
    public void A_vfx_cue_is_placed_relative_to_its_owner_or_in_world_space(bool attached, float x, float y)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Transform.Position = new(5, 0, 0);
        var cue = DataObject.Create<CueVFX>();
        cue.VfxTemplate = new SceneObject("fx");
        cue.IsAttachToTarget = attached;
        cue.Offset = new(0, 1, 0);
        GameplayCueDurationalSpec spec = cue.ApplyFrom(Hit(1).CreateSpec(entity, entity, 1))!;
        spec.OnAdd();
        SceneObject fx = SceneObject.FindAll<Transform>(inactive: true).Single(transform => transform.SceneObject.Name == "fx(Clone)").SceneObject;
        Assert.Equal((new Vector3(x, y, 0), false), (fx.Transform.Position, fx.Active));
        spec.OnGameplayEffectActivate();
        Assert.True(fx.Active);
        spec.OnRemove();
        Assert.True(fx == null);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_sound_can_be_played_again_and_stopped_twice(bool attached)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var cue = DataObject.Create<CuePlaySound>();
        (cue.isAttachToOwner, cue.soundEffect) = (attached, SoundClip.Create("hit", 10, 1, 44100, streamed: false));
        GameplayCueDurationalSpec spec = cue.ApplyFrom(Hit(1).CreateSpec(entity, entity, 1))!;
        for (int use = 0; use < 2; use++)
        {
            spec.OnAdd();
            AudioEmitter emitter = Assert.Single(SceneObject.FindAll<AudioEmitter>());
            Assert.Same(cue.soundEffect, emitter.Clip);
            Assert.Equal(attached ? "entity" : "SoundRoot", emitter.Name);
            entity.SceneObject.Active = false;
            entity.SceneObject.Active = true;
            Assert.Equal(!attached, emitter.IsPlaying);
            spec.OnRemove();
            spec.OnRemove();
            host.Step();
        }

        // A burn that ends doesn't silence the shout that has begun since.
        var shout = DataObject.Create<CuePlaySound>();
        (shout.isAttachToOwner, shout.soundEffect) = (attached, SoundClip.Create("shout", 44100, 1, 44100, streamed: false));
        GameplayCueDurationalSpec later = shout.ApplyFrom(Hit(1).CreateSpec(entity, entity, 1))!;
        spec.OnAdd();
        later.OnAdd();
        spec.OnRemove();
        Assert.Contains(SceneObject.FindAll<AudioEmitter>(), emitter => emitter.Clip == shout.soundEffect && emitter.IsPlaying);
        later.OnRemove();
        host.Step();
        Assert.Equal(attached ? 1 : 0, SceneObject.FindAll<AudioEmitter>().Length);
    }

    [Fact]
    public void A_sound_that_never_played_is_destroyed_with_its_owner()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var skill = DataObject.Create<TimelineAbilityAsset>();
        skill.SoundEffectTracks.Add(new() { clipEvents = [new() { AudioWavroName = "roar" }] });
        entity.GrantAbility(new TimelineAbility(skill));
        Assert.NotNull(SceneObject.Find("SoundRootroar"));
        EngineObject.Destroy(entity.SceneObject);
        host.Step();
        Assert.Empty(SceneObject.FindAll<AudioEmitter>());
    }

    [Fact]
    public void A_timeline_vfx_is_destroyed_when_its_clip_or_its_particles_end()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        entity.Transform.Angles = new(0, 0, 90);
        var hand = new SceneObject("hand", entity.Transform);
        var clip = new FxClipEvent
        {
            fxTemplate = new SceneObject("fx"),
            attachedPath = "hand",
            isAttachToTarget = true,
            scale = Vector3.One,
            offset = new(1, 0, 0),
            activeWhenAdded = true,
            disableWhenClipEnd = true,
        };
        var fx = new GAS.Runtime.TrackCue.CueFx(entity.Grant(AbilityAsset("skill")));
        fx.SetCue(clip);
        fx.OnRemove();
        fx.OnAdd();
        Assert.Equal(1, hand.Transform.ChildCount);
        fx.OnRemove();
        host.Step();
        Assert.Equal(0, hand.Transform.ChildCount);

        (clip.isAttachToTarget, clip.disableWhenClipEnd) = (false, false);
        fx.OnAdd();
        SceneObject free = SceneObject.Find("fx(Clone)")!;
        Assert.Equal(0, Vector3.Distance(new(0, 1, 0), free.Transform.Position), 0.0001f);
        host.Step();
        Assert.True(free == null);

        // An explosion is heard for longer than it is seen, and not always from its first emitter.
        clip.fxTemplate.Add<AudioEmitter>();
        clip.fxTemplate.Add<AudioEmitter>().Clip = SoundClip.Create("boom", 44100, 1, 44100, streamed: false);
        ParticleEmitter sparks = clip.fxTemplate.Add<ParticleEmitter>();
        (sparks.Loops, sparks.Duration, sparks.Lifetime) = (false, 0.1f, 0.1f);
        clip.fxTemplate.Add<Light>();
        fx.OnAdd();
        host.Step(0.1f, 5);
        Assert.False(SceneObject.Find("fx(Clone)")!.Get<Light>()!.Enabled);
        host.Step(0.1f, 10);
        Assert.Null(SceneObject.Find("fx(Clone)"));
    }

    [Fact]
    public void An_animation_cue_without_an_animator_logs_an_error()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var cue = DataObject.Create<CueAnimation>();
        cue.Name = "wave";
        cue._animatorRelativePath = "model";
        cue._stateName = "Wave";
        GameplayCueDurationalSpec spec = cue.ApplyFrom(Hit(1).CreateSpec(entity, entity, 1))!;
        spec.OnAdd();
        Assert.Equal(["Animator is null. Please check the cue asset: wave, AnimatorRelativePath: model, IncludeChildrenAnimator: False"],
            host.Entries.Select(entry => entry.Text));
    }

    [Theory]
    [InlineData("animation")]
    [InlineData("cue")]
    public void A_skill_animates_the_model_that_its_owner_has_now(string track)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent hero = Entity();
        TimelineAbilityAsset skill = Timeline(20);
        var cue = DataObject.Create<CueAnimation>();
        cue._animatorRelativePath = "model";
        if (track == "cue")
            skill.DurationalCues.Add(new() { clipEvents = [new() { durationFrame = 20, cue = cue }] });
        else
            skill.AnimationTracks.Add(new() { clipEvents = [new() { durationFrame = 20 }] });
        hero.GrantAbility(new TimelineAbility(skill));
        GameplayAbilitySystem.GAS.Speed = 2;
        for (int use = 0; use < 2; use++)
        {
            // The model is loaded after the ability has been granted, and is another one at the second use.
            var model = new SceneObject("model", hero.Transform).Add<Engine.Animation.Animator>();
            hero.TryActivateAbility("skill");
            host.Step();
            Assert.Equal(2, model.Speed);
            hero.TryCancelAbility("skill");
            model.Transform.SetParent(null, keepWorld: false);
        }

        Assert.Empty(host.Entries);
    }

    [Fact]
    public void An_effect_changes_the_animator_s_speed_while_it_is_active()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity("entity", Tag("A"));
        var animator = new SceneObject("model", entity.Transform).Add<Engine.Animation.Animator>();
        var cue = DataObject.Create<CueAnimationSpeedModifier>();
        (cue.speed, cue.animatorRelativePath) = (0.5f, "model");
        entity.ApplyGameplayEffectToSelf(new GameplayEffect(new InfiniteGameplayEffectData("slow", 0)
        {
            CueDurational = [cue],
            OngoingRequiredTags = [Tag("A")],
        }));
        Assert.Equal(0.5f, animator.Speed);
        entity.RemoveFixedTag(Tag("A"));
        Assert.Equal(1, animator.Speed);
    }

    [Fact]
    public void Granting_an_unused_ability_with_sounds_leaves_no_objects_behind()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent entity = Entity();
        var sound = DataObject.Create<CuePlaySound>();
        sound.isAttachToOwner = false;
        TimelineAbilityAsset shout = Timeline(5);
        shout.DurationalCues.Add(new() { clipEvents = [new() { durationFrame = 1, cue = sound }] });
        int Objects() => SceneObject.FindAll<Transform>(inactive: true).Length;
        void GrantAndRemove()
        {
            entity.GrantAbility(new TimelineAbility(shout));
            entity.RemoveAbility(shout.UniqueName);
            host.Step();
        }

        GrantAndRemove();
        int before = Objects();
        GrantAndRemove();
        Assert.Equal(before, Objects());
    }
}
