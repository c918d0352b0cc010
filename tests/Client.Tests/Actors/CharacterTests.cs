using Engine.Animation;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

public sealed class CharacterTests
{
    private static readonly int color = Shader.Property("_Color");

    [Fact]
    public void What_the_game_adds_to_a_character_goes_with_it()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look());
        hero.root.Add<Unit>().Character = hero;
        _ = new SceneObject("name", hero.tran);
        ActorManager.Instance.RemoveInstance(hero);
        CharacterInstance next = game.Spawn(Look());
        Assert.Equal((null, 1, true), (next.root.Get<Unit>(), next.tran.ChildCount, next.IsResReady()));
    }

    [Fact]
    public void PlayAnim_starts_fades_and_ignores_unknown_names()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look());
        Animator animator = hero.GetAnimator()!.GetAnimator()!;
        int run = NameHash.Of("run");
        Assert.True(hero.PlayAnim("run"));
        game.Host.Step(0.25f);
        Assert.True(hero.PlayAnim("run", speed: 2) && hero.PlayAnim("unknown", speed: 9) && !hero.PlayAnim(""));
        game.Host.Step(0.25f);
        Assert.Equal((run, 0.75f, true), (animator.State, animator.NormalizedTime, hero.isPlaying(run)));
        game.Host.Step(0.25f);
        Assert.Equal((false, true), (hero.isPlaying(run), hero.isPlaying(run, loopTimes: 2)));

        hero.PlayAnim("die", crossFade: true, crossFadeTime: 200);
        game.Host.Step(0.19f);
        Assert.True(animator.InTransition);
        game.Host.Step(0.02f);
        Assert.True(!animator.InTransition && hero.GetAnimator()!.IsHasAnimPlaying());
        hero.PlayAnim("die", reStart: true, playLastFrame: true);
        Assert.False(hero.GetAnimator()!.IsHasAnimPlaying());
    }

    [Fact]
    public void A_skill_s_animation_plays_out_where_the_game_keeps_its_own_going()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look());
        Animator animator = hero.GetAnimator()!.GetAnimator()!;
        EveryFrame(() =>
        {
            if (!hero.isPlaying(NameHash.Of("run")))
                hero.PlayAnim("run");
        });
        game.Host.Step();
        animator.Play("die");
        game.Host.Step(0.1f, frames: 11);
        Assert.Equal(NameHash.Of("die"), animator.State);
        game.Host.Step(0.1f, frames: 3);
        Assert.Equal(NameHash.Of("run"), animator.State);
    }

    [Fact]
    public void The_same_animation_plays_again_after_hiding_and_after_a_change_of_look()
    {
        using var game = new GameActors();
        CharacterInstance hero = Request(Look());
        hero.ChangeUseFake(use_fake: true);
        Assert.True(!ModelOf(game.Built(hero)).Active && !hero.PlayAnim("run"));
        Action[] interruptions =
        [
            () => { },
            () => hero.ChangeUseFake(use_fake: true),
            () => game.Change(hero, Look("wide")),
            () => game.Change(hero, new SimpleActorElementData("soldier")),
            () => game.Change(hero, Look()),
        ];
        foreach (Action interrupt in interruptions)
        {
            interrupt();
            hero.ChangeUseFake(use_fake: false);
            hero.PlayAnim("die");
            CharacterAnimator animator = hero.GetAnimator()!;
            Assert.Equal(NameHash.Of("die"), animator.GetAnimator()?.State ?? NameHash.Of(animator.GetGPUInstancing()!.CurrentClip!.name));
        }
    }

    [Fact]
    public void Animation_events_follow_the_character_and_not_the_pooled_model()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look());
        List<string> events = [];
        hero.BindAnimationEventNotify(events.Add);
        hero.RegisterAniEvent("run", 0.2f, 0.3f);
        hero.RegisterAniEvent("run", 0.1f, 0.1f);
        game.Change(hero, new SimpleActorElementData("knight"));
        CharacterInstance nextOwner = game.Spawn(Look());
        hero.PlayAnim("run");
        nextOwner.PlayAnim("run");
        game.Host.Step(0.1f, frames: 10);
        Assert.Equal(["run", "run", "run"], events);
    }

    [Fact]
    public void A_loaded_callback_may_add_another_and_a_fake_is_ready_at_once()
    {
        using var game = new GameActors();
        CharacterInstance fake = Request(Look(), fake: true);
        List<string> calls = [];
        fake.AddLoadedCallBack(() =>
        {
            calls.Add("outer");
            fake.AddLoadedCallBack(() => calls.Add("inner"));
        });
        fake.LoadsuccessCallBack();
        Assert.Equal(["outer", "inner"], calls);
        Assert.Empty(HeldKeys);
    }

    [Fact]
    public void Shader_parameters_carry_over_to_the_next_look()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look("slim"));
        int dissolve = Shader.Property("_Dissolve");
        Assert.Null(hero.CreateFloat(dissolve, 0.5f, 0.5f));
        hero.CreateFloat(dissolve, 0.5f, 0)!.PlayFloat(0, 0);
        SceneObject slim = PartOf(hero, EActorElementType.Actor_Body)!;
        game.Change(hero, Look("wide"));
        Assert.Equal((0, 0.5f), (BlockValue(slim, "_Dissolve"), BlockValue(ModelOf(hero), "_Dissolve")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_pooled_skeleton_carries_nothing_of_its_last_owner(bool slotAnimation)
    {
        using var game = new GameActors(drawing: true);
        game.Host.Resize(96, 96);
        Camera camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new Vector3(0, 1, -4);
        new SceneObject("Sun").Add<Light>().Transform.Angles = new Vector3(60, 0, 0);
        Color32[] empty = Render();
        CharacterInstance first = game.Spawn(Look("slim"));
        Color32[] fresh = Render(first);
        Assert.NotEqual(empty, fresh);
        SceneObject skeleton = ModelOf(first);

        first.ChangeAllElement(Look("slim", "hair"));
        first.mActorAssemble!.m_IsUseDynamicAnim = slotAnimation;
        game.Built(first).AttachingSth(Hand, RequestItem("sword"), Vector3.Zero, Vector3.Zero, autoRemoveActor: true);
        first.PlayAnim("die", playLastFrame: true);
        first.SetAnimSpeed(0);
        first.SetScale(1.5f);
        first.SetMaterialColor(Shader.Property("_Color"), new Color(1, 0, 0));
        first.SetSortingLayer(7);
        first.SetControllerBound(Vector3.UnitY, 0.5f, 2);
        game.Host.Step(0.06f, frames: 3);
        Assert.NotEqual(fresh, Render());
        first.root.Layer = LayerUtils.HideLayer;
        ActorManager.Instance.RemoveInstance(first);
        Assert.Equal(empty, Render());

        CharacterInstance second = game.Spawn(Look("slim"));
        Assert.Same(skeleton, ModelOf(second));
        Assert.Equal((1, 0, null), (skeleton.Get<Animator>()!.Speed, skeleton.GetBelow<Renderer>()!.Order, second.root.Get<Shape3D>()));
        Assert.Equal(fresh, Render(second));

        Color32[] Render(CharacterInstance? standing = null)
        {
            standing?.PlayAnim("idle", reStart: true);
            game.Host.Step(0);
            return game.Host.Picture().Read();
        }
    }

    [Fact]
    public void Placement_and_the_capsule_act_on_the_holder()
    {
        using var game = new GameActors();
        CharacterInstance hero = Request(Look(), fake: true);
        hero.MoveTo(new Vector3(5, 0, 0));
        hero.AngleRotation(Rotations.FromEuler(new(0, 80, 0)), t: 0.25f);
        AssertNear(new Vector3(0, 60, 0), hero.tran.Angles);
        Assert.False(hero.SetControllerBound(Vector3.Zero, 0, 2));
        Assert.True(hero.SetControllerBound(Vector3.UnitY, 0.25f, 2));
        Assert.True(Space3D.Cast(Vector3.UnitY, Vector3.UnitX, 10, LayerSet.All, out Hit hit));
        Assert.Equal(4.75f, hit.Distance, 3);
    }

    [Fact]
    public void Destroying_a_holder_releases_its_build_even_under_an_inactive_parent()
    {
        using var game = new GameActors();
        var stage = new SceneObject("stage") { Active = false };
        CharacterInstance built = game.Built(Request(Look("slim", "hair"), parent: stage.Transform));
        Assert.NotNull(built.GetAnimator()!.GetAnimator());
        Request(Look("wide"), parent: stage.Transform);
        EngineObject.Destroy(stage);
        game.Host.Step(0.06f, frames: 3);
        Assert.Empty(HeldKeys);
        Assert.Equal(1, ActorBoneRes.GetInstance().GetPool("hero")!.cacheCount);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_item_only_records_its_failure()
    {
        using var game = new GameActors();
        ItemInstance item = RequestItem("missing");
        List<string> calls = [];
        item.AddLoadedFailCallBack(() => calls.Add("early"));
        game.Host.WaitUntil(() => item.loadFailed);
        Assert.Empty(calls);
        item.AddLoadedFailCallBack(() => calls.Add("late"));
        item.Create(new ActorElementData("sword", null, 1));
        item.AddLoadedFailCallBack(() => calls.Add("retry"));
        Assert.Equal(["early", "late"], calls);
    }

    [Fact]
    public void An_ECS_character_leaves_its_model_to_the_game()
    {
        using var game = new GameActors();
        CharacterECSInstance character = new SceneObject("ecs").Add<CharacterECSInstance>();
        character.Create(new SimpleActorElementData("soldier"));
        Assert.True(game.Built(character).IsResReady() && character.tran.ChildCount == 0);
    }

    [Fact]
    public void A_frame_of_animated_tweened_characters_allocates_nothing()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look("slim", "hair"));
        hero.PlayAnim("run");
        hero.CreateFloat(Shader.Property("_Dissolve"), 1, 0)!.PlayFloat(1000, 0);
        game.SpawnEntity("knight").SetSafeAnimName("idle");
        Request(Look(), fake: true);
        Assert.Equal(0, Allocations.Of(() => game.Host.Step(), times: 60));
    }

    [Fact]
    public void A_dyed_model_has_its_own_material_again()
    {
        using var game = new GameActors();
        var knight = new SimpleActorElementData("knight");
        CharacterInstance owner = game.Spawn(knight);
        Renderer armor = Armor(ModelOf(owner));
        Material made = armor.SharedMaterial!;
        armor.OwnMaterial!.Set(color, new Color(1, 0, 0));
        armor.SharedMaterial = new(Shader.Find("Stage/Effect")!);
        ActorManager.Instance.RemoveInstance(owner);
        Assert.Same(armor, Armor(ModelOf(game.Spawn(knight))));
        Assert.Equal((made, made.GetVector(color)), (armor.SharedMaterial, armor.OwnMaterial!.GetVector(color)));
    }

    [Fact]
    public void What_a_script_does_to_its_model_lasts()
    {
        using var game = new GameActors();
        var knight = new SimpleActorElementData("knight");
        game.Spawn(knight);
        ((SceneObject)ActorSceneObjectRes.GetInstance().GetActorElement("knight", isClone: false)!).Add<Disguise>();
        CharacterInstance spy = game.Spawn(knight);
        SceneObject model = ModelOf(spy);
        game.Host.Step(frames: 2);
        Assert.False(Armor(model).Enabled);
        ActorManager.Instance.RemoveInstance(spy);
        Assert.Same(model, ModelOf(game.Spawn(knight)));
        game.Host.Step(frames: 2);
        Assert.False(Armor(model).Enabled);
    }

    [Fact]
    public void The_next_owner_of_a_hidden_model_sees_it_move()
    {
        using var game = new GameActors();
        CharacterInstance hero = game.Spawn(Look());
        SwitchOff(hero.root);
        ActorManager.Instance.RemoveInstance(hero);
        Assert.All(game.Spawn(Look()).root.GetAllBelow<Component>(), part => Assert.True(part.Enabled));

        SimpleEntity soldier = game.SpawnEntity("soldier");
        SwitchOff(soldier.GetSceneObj()!);
        SimpleEntity.Destroy(soldier);
        Assert.All(game.SpawnEntity("soldier").GetSceneObj()!.GetAllBelow<Component>(), part => Assert.True(part.Enabled));

        static void SwitchOff(SceneObject model)
        {
            foreach (Component part in model.GetAllBelow<Component>())
            {
                if (part is Renderer or Animator or AnimationInstancing)
                    part.Enabled = false;
            }
        }
    }

    [Fact]
    public void The_next_character_on_a_holder_has_no_trigger_handlers()
    {
        using var game = new GameActors();
        CharacterInstance guard = game.Spawn(Look());
        (guard.onTriggerEnter, guard.onTriggerExit) = (() => { }, () => { });
        ActorManager.Instance.RemoveInstance(guard);
        CharacterInstance next = game.Spawn(Look());
        Assert.Equal((null, null), (next.onTriggerEnter, next.onTriggerExit));
    }

    private static Renderer Armor(SceneObject model) => model.Transform.Find("armor")!.SceneObject.Get<Renderer>()!;

    /// <summary>Hides a part once, as scripts do that choose the level of detail.</summary>
    private sealed class Disguise : StageBehaviour
    {
        private bool isDone;

        protected override void OnFrame()
        {
            if (!isDone)
                Armor(SceneObject).Enabled = false;
            isDone = true;
        }
    }

    /// <summary>Returns its character when it ends, as tidy scripts do.</summary>
    private sealed class Unit : StageBehaviour
    {
        public CharacterInstance? Character { get; set; }

        protected override void OnDestroyed() => ActorManager.Instance.RemoveInstance(Character);
    }
}
