using Engine.Animation;
using QUON.Common;
using QUON.Resource;
using SlotAnimUtil;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

public sealed class SlotAnimationTests : IDisposable
{
    private readonly GameActors game = new();
    private readonly List<string> ended = [];
    private CharacterInstance dancer = null!;

    private SlotAnimControl Control => dancer.mActorAssemble!.SlotAnimatorControl!;

    private Animator Animator => Control.SceneObject.Get<Animator>()!;

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_first_listed_clip_plays_and_the_least_recently_played_gives_up_its_slot()
    {
        SpawnDancer(ActorContent.DanceClips);
        Assert.True(Control.IsPlaying("c0", 1) && dancer.PlayAnim("c5") && Control.GetCurrentAnimationName() == "c0");
        for (int i = 1; i < ActorContent.DanceClips; i++)
        {
            game.Host.Step();
            Play($"c{i}");
        }

        Assert.Equal((1, null), (SlotOf("c15"), SlotOf("c0")));
        Play("c0");
        Assert.Equal((2, null), (SlotOf("c0"), SlotOf("c1")));
        game.Host.Step(1.3f);
        Assert.False(Control.IsPlaying("c0", 0));
        AssertNear(Vector3.UnitX, Vector3.Abs(dancer.GetBoneByName(ActorContent.Pelvis).Up));
    }

    [Theory]
    [InlineData(1, 0.3f)]
    [InlineData(8, 1.2f)]
    public void Only_a_clip_that_has_a_slot_is_cross_faded(float speedBefore, float fadeSeconds)
    {
        SpawnDancer(clips: 2);
        Play("c1");
        Assert.False(Animator.InTransition);
        Play("c0", speedBefore, transition: 0);
        Play("c1");
        game.Host.Step(fadeSeconds - 0.01f);
        Assert.True(Animator.InTransition);
        game.Host.Step(0.02f);
        Assert.False(Animator.InTransition);
    }

    [Fact]
    public void Requesting_the_current_clip_only_takes_over_speed_and_callback()
    {
        SpawnDancer(clips: 2);
        Play("c1", onEnd: RecordEnd);
        game.Host.Step(0.5f);
        Control.Pause(pause: true);
        game.Host.Step(0.5f);
        Play("c1", speed: 2, onEnd: RecordEnd);
        Assert.Equal((0.5f, 2, 0), (Animator.NormalizedTime, Animator.Speed, ended.Count));
        Play("c1");
        Play("c0");
        Assert.Equal(["dance c1 False"], ended);
    }

    [Fact]
    public void A_clip_requested_while_loading_starts_when_it_arrives_and_again_after_hiding()
    {
        SpawnDancer(clips: 0);
        Control.RegisterAniEvent("c3", 0.5f, 0);
        List<string> calls = [];
        Control.AnimationEventNotify = calls.Add;
        Play("c3", speed: 2, onEnd: RecordEnd);
        Assert.True(Control.mPlayAnimationCount == 2 && Control.IsPlaying("c3", 1));
        Control.SetAllAnimationLoadedCallback(() => calls.Add("all loaded"));
        Load("c3");
        game.Host.WaitUntil(Control.IsAllAnimationLoaded);

        dancer.ChangeUseFake(use_fake: true);
        dancer.ChangeUseFake(use_fake: false);
        calls.RemoveAll(call => call == "c3");
        game.Host.Step(0.3f);
        Assert.Equal(["all loaded", "c3"], calls);
        Assert.Empty(ended);
    }

    [Fact]
    public void A_clip_that_is_added_later_plays_at_the_next_request()
    {
        SpawnDancer(clips: 1);
        Play("late");
        Control.AddAnimation("late", "elsewhere", Control.GetAnimationInfo("c0")!.clip);
        Play("late");
        Assert.Equal(NameHash.Of("State2"), Animator.State);
    }

    [Fact]
    public void An_unknown_clip_fails_and_nothing_waits_for_it()
    {
        SpawnDancer(clips: 1);
        Play("unknown");
        bool isAllLoaded = false;
        Control.SetAllAnimationLoadedCallback(() => isAllLoaded = true);
        Load("unknown");
        Assert.Equal((true, false), (isAllLoaded, Control.IsPlaying("unknown", 1)));
        Assert.Equal(AnimationInfo.LOAD_STATUS.FAILED, Control.GetAnimationInfo("unknown")!.loadStatus);
        Control.Init("", null);
        Assert.Equal("SlotAnimControl modelName is null", game.Errors[^1]);
    }

    [Fact]
    public void An_end_callback_may_remove_the_character_and_the_next_owner_gets_a_clean_component()
    {
        SpawnDancer(clips: 2);
        SlotAnimControl used = Control;
        used.AnimationEventNotify = ended.Add;
        Play("c1", onEnd: (_, _, _) => ActorManager.Instance.RemoveInstance(dancer));
        Play("c0");
        Assert.Empty(HeldKeys);

        SpawnDancer(clips: 0);
        Assert.Equal((used, null, null), (Control, used.AnimationEventNotify, used.GetCurrentAnimationName()));
    }

    [Fact]
    public void A_clip_requested_again_plays_although_its_former_request_started_another()
    {
        SpawnDancer(clips: 3);
        Play("c1", onEnd: (_, _, _) => Play("c2"));
        Play("c1", onEnd: RecordEnd);
        Assert.Equal(("c1", true), (Control.GetCurrentAnimationName(), Control.IsPlaying("c1", 1)));
    }

    private void SpawnDancer(int clips)
    {
        ActorResData look = Look();
        look.AnimContr = "dance";
        look.Animations = [.. Enumerable.Range(0, clips).Select(i => $"c{i}")];
        // The clips must be there before the model is.
        ActorAnimRes resources = ActorAnimRes.GetInstance();
        string[] keys = [.. look.Animations.Select(static name => "dance/" + name)];
        var loader = new CharacterAssemble();
        Hold(loader);
        game.Host.WaitUntil(() => keys.All(key => resources.GetActorElement(key, isClone: false) != null));
        dancer = Request(look);
        dancer.mActorAssemble!.m_IsUseDynamicAnim = true;
        Hold(dancer.mActorAssemble);
        Array.ForEach(keys, key => resources.RemoveElement(key, loader));
        game.Built(dancer);
        game.Host.WaitUntil(Control.IsAllAnimationLoaded);

        void Hold(ActorAssemble owner) => Array.ForEach(keys, key => resources.LoadRes(key, owner, EActorType.Character_Type, null, priority: -1));
    }

    private void Load(string name) =>
        ActorAnimRes.GetInstance().LoadRes($"dance/{name}", dancer.mActorAssemble, EActorType.Character_Type, Control.OnLoadAnimationComplete, 0);

    private void Play(string name, float speed = 1, float transition = 0.3f, OnAnimationEnd? onEnd = null) =>
        Control.PlayAnimation(new PlayAnimationParameter(name, transition, speed, restart: false, playLastFrame: false, onEnd));

    private int? SlotOf(string name) => Control.GetAnimationInfo(name)!.state?.id;

    private void RecordEnd(string model, string? animation, bool isFinished) => ended.Add($"{model} {animation} {isFinished}");
}
