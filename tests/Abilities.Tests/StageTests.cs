using Engine.Animation;
using Engine.Assets;
using Engine.Audio;
using Engine.Maths;
using Engine.Particles;
using Engine.Physics;
using SharpGLTF.Schema2;
using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

/// <summary>Plays a timeline against the engine's real animators, emitters and physics shapes.</summary>
public sealed class StageTests
{
    [Theory]
    [InlineData("clip")]
    [InlineData("cue")]
    public void A_skill_plays_its_animation_sound_particles_and_hit_on_every_use(string animation)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent caster = Entity("caster"), target = Entity("target");
        target.Transform.Position = new(2, 0, 0);
        target.SceneObject.Add<Shape2D>();
        Bundle content = Content();
        SceneObject model = EngineObject.Clone(content.Load<SceneObject>("hero.glb")!, caster.Transform);
        Animator animator = model.Add<Animator>();
        animator.Controller = content.Load<AnimationController>("hero.controller");
        Transform arm = model.Transform.Find("Arm")!;

        var skill = DataObject.Create<TimelineAbilityAsset>();
        (skill.UniqueName, skill.FrameCount) = ("slash", 30);
        var cue = DataObject.Create<CueAnimationOneShot>();
        (cue._stateName, cue._includeChildrenAnimator) = ("slash", true);
        if (animation == "cue")
            skill.InstantCues.Add(new() { markEvents = [new() { cues = [cue] }] });
        else
            skill.AnimationTracks.Add(new() { clipEvents = [new() { durationFrame = 30, animationClip = content.Load<MotionClip>("slash.clip") }] });
        var sound = DataObject.Create<CuePlaySound>();
        (sound.soundEffect, sound.isAttachToOwner) = (SoundClip.Create("swish", 44100, 1, 44100, streamed: false), false);
        skill.DurationalCues.Add(new() { clipEvents = [new() { startFrame = 3, durationFrame = 20, cue = sound }] });
        skill.FxTracks.Add(new()
        {
            clipEvents = [new() { startFrame = 3, durationFrame = 1, fxTemplate = Sparks(), scale = Vector3.One, activeWhenAdded = true }],
        });
        var hit = new ReleaseGameplayEffectMarkEvent
        {
            startFrame = 10,
            gameplayEffectAssets = [EffectAsset("hit", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 10))],
        };
        hit.SaveTargetCatcher(new CatchAreaBox2D { offset = new(2, 0), size = new(1, 1), checkLayer = LayerSet.All });
        skill.ReleaseGameplayEffect.Add(new() { markEvents = [hit] });
        caster.GrantAbility(new TimelineAbility(skill));

        for (int use = 1; use <= 2; use++)
        {
            caster.Transform.Position = new(0, 0.1f * use, 0);
            Assert.True(caster.TryActivateAbility("slash"));
            host.Step(0.05f, 10);
            Assert.Equal(5, arm.LocalPosition.X, 0.6f);
            AudioEmitter voice = SceneObject.Find("SoundRoot")!.Get<AudioEmitter>()!;
            Assert.True(voice.IsPlaying);
            Assert.Equal(caster.Transform.Position, voice.Transform.Position);
            ParticleEmitter sparks = SceneObject.Find("sparks(Clone)")!.GetBelow<ParticleEmitter>()!;
            Assert.True(sparks.IsLiving());
            Assert.Equal(100 - 10 * use, target.Current("HP"));
            host.Step(0.05f, 14);
            Assert.Equal(10, arm.LocalPosition.X, 0.001f);
            Assert.True(voice == null);
            Assert.True(sparks == null);
            Assert.False(caster.AbilityContainer.AbilitySpecs()["slash"].IsActive);
            // At the next use the animation still plays, or blends into another one.
            if (animation == "cue")
                animator.CrossFade(NameHash.Of("idle"), 0.5f);
        }

        // The game itself blends into the animation.
        animator.Play("hurt", 0);
        animator.CrossFade(NameHash.Of("slash"), 0.5f);
        caster.TryActivateAbility("slash");
        host.Step(0.05f);
        Assert.True(animator.InTransition);

        // A fire shows its victim's pain.
        var pain = DataObject.Create<CueAnimation>();
        (pain._stateName, pain._includeChildrenAnimator) = ("hurt", true);
        var burn = new GameplayEffect(new DurationalGameplayEffectData("burn", 0, 1) { CueDurational = [pain] });
        for (int flame = 0; flame < 5; flame++)
        {
            caster.ApplyGameplayEffectToSelf(burn);
            host.Step(0.1f);
        }

        Assert.Equal(5, arm.LocalPosition.X, 0.6f);
        Assert.Empty(host.Entries);
    }

    private static SceneObject Sparks()
    {
        var sparks = new SceneObject("sparks") { Active = false };
        ParticleEmitter emitter = new SceneObject("glow", sparks.Transform).Add<ParticleEmitter>();
        emitter.Duration = 0.2f;
        emitter.Lifetime = 0.6f;
        emitter.Loops = false;
        return sparks;
    }

    /// <summary>A model whose arm moves 10 units along X in one second, once per slash, and rests there for another.</summary>
    private static Bundle Content()
    {
        ModelRoot root = ModelRoot.CreateModel();
        Node arm = root.UseScene("scene").CreateNode("Arm");
        var keys = new Dictionary<float, Vector3> { [0] = default, [1] = new(-10, 0, 0), [2] = new(-10, 0, 0) };
        root.CreateAnimation("move").CreateTranslationChannel(arm, keys, linear: true);
        string path = Folders.Temporary + "/hero.bundle";
        Bundle.Write(path,
        [
            ("hero.glb", root.WriteGLB().ToArray()),
            ("slash.clip", """{ "clip": "@hero.glb#move" }"""u8.ToArray()),
            ("hero.controller",
                """{ "states": [{ "name": "idle" }, { "name": "slash", "clip": "@slash.clip" }, { "name": "hurt", "clip": "@slash.clip" }] }"""u8.ToArray()),
        ]);
        return Bundle.Open(path)!;
    }
}
