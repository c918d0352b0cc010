using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

public sealed class TimelineTests
{
    [Theory]
    [InlineData(0.5f, 60)]
    [InlineData(0.8f, 30)]
    [InlineData(1, 30)]
    [InlineData(1, 144)]
    [InlineData(2, 7)]
    [InlineData(3.3f, 60)]
    public void Each_frame_runs_once_at_any_speed(float speed, int framesPerSecond)
    {
        using var host = new HeadlessHost();
        GameplayAbilitySystem.GAS.Speed = speed;
        TimelineAbilityAsset asset = Timeline(30);
        for (int frame = 0; frame <= 30; frame++)
            Mark(asset, frame);
        Clip(asset, 3, 2);
        (TimelineAbilitySpec spec, List<string> calls) = Play(asset);
        int steps = 0;
        for (; spec.IsActive && steps < 1000; steps++)
            host.Step(1f / framesPerSecond);
        string[] marks = [.. calls.Where(call => call.StartsWith("mark"))];
        Assert.Equal(Enumerable.Range(0, 31).Select(frame => "mark" + frame), marks.Take(31));
        Assert.Equal(marks.Distinct(), marks);
        Assert.Equal(["start3", "tick3", "tick4", "tick5", "end5"], calls.Except(marks));
        Assert.InRange(steps, framesPerSecond / speed - 1, framesPerSecond / speed + 1);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    public void A_zero_negative_or_non_finite_speed_pauses_the_timeline(float speed)
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(3);
        Mark(asset, 1);
        (TimelineAbilitySpec spec, List<string> calls) = Play(asset);
        GameplayAbilitySystem.GAS.Speed = speed;
        host.Step(1);
        Assert.Empty(calls);
        GameplayAbilitySystem.GAS.Speed = 1;
        host.Step(0.04f);
        Assert.Equal(["mark1"], calls);
        Assert.True(spec.IsActive);
    }

    [Fact]
    public void The_owner_s_attribute_sets_the_speed()
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(30);
        (asset.originalSpeedPlayback, asset.attributeName) = (true, "AS_Fight.ATK");
        Mark(asset, 10);
        (TimelineAbilitySpec _, List<string> calls) = Play(asset);
        host.Step(0.04f);
        Assert.Equal(["mark10"], calls);
    }

    [Fact]
    public void An_ability_that_cancels_itself_does_nothing_more()
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(10);
        Mark(asset, 3);
        Mark(asset, 5);
        Clip(asset, 3, 2);
        Buff(asset, 3, 20);
        (TimelineAbilitySpec spec, List<string> calls) = Play(asset);
        spec.UserData = (string call) =>
        {
            calls.Add(call);
            if (call == "mark3")
                spec.TryCancelAbility();
        };
        host.Step(1);
        Assert.Equal(["mark3", "end5"], calls);
        Assert.Empty(spec.Owner.GameplayEffectContainer.GameplayEffects());
    }

    [Theory]
    [InlineData(5)]
    [InlineData(20)]
    public void A_buff_lasts_for_its_clip(int duration)
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(10);
        Buff(asset, 2, duration);
        (TimelineAbilitySpec spec, _) = Play(asset);
        AbilitySystemComponent owner = spec.Owner;
        host.Step(0.11f);
        Assert.Equal(12, owner.Current("ATK"));
        if (duration == 5)
        {
            host.Step(0.2f);
            Assert.Equal(10, owner.Current("ATK"));
        }
        else
        {
            spec.TryCancelAbility();
            Assert.Equal(10, owner.Current("ATK"));
            // A natural end undoes nothing.
            spec.TryActivateAbility();
            host.Step(0.03f, 20);
            Assert.Equal((false, 12f), (spec.IsActive, owner.Current("ATK")));
        }
    }

    [Theory]
    [InlineData("mark2")]
    [InlineData("start1")]
    [InlineData("tick2")]
    [InlineData("end2")]
    [InlineData("mark's cue")]
    [InlineData("buff's cue")]
    [InlineData("creating the buff's durational cue")]
    [InlineData("effect listener")]
    public void A_cue_task_or_listener_that_throws_is_logged_and_the_buff_still_ends(string failing)
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(5);
        Mark(asset, 2);
        Clip(asset, 1, 1);
        Buff(asset, 1, 1);
        asset.InstantCues.Add(new() { markEvents = [new() { startFrame = 2, cues = [DelegateCue.Make(_ => Call("mark's cue"))] }] });
        GameplayEffectAsset buff = asset.BuffGameplayEffects[0].clipEvents[0].gameplayEffect!;
        buff.DurationPolicy = EffectsDurationPolicy.Infinite;
        buff.CueOnAdd = [DelegateCue.Make(_ => Call("buff's cue"))];
        var glow = DataObject.Create<RecordingCue>();
        glow.Creating = () => Call("creating the buff's durational cue");
        buff.CueDurational = [glow];
        var cue = DataObject.Create<RecordingCue>();
        asset.DurationalCues.Add(new() { clipEvents = [new() { startFrame = 2, cue = cue }] });
        (TimelineAbilitySpec spec, _) = Play(asset);
        spec.UserData = (Action<string>)Call;
        spec.Owner.GameplayEffectContainer.ResisterOnGameplayEffectAdd(_ => Call("effect listener"));
        host.Step(1);
        Assert.Empty(spec.Owner.GameplayEffectContainer.GameplayEffects());
        Assert.Equal((false, 10f, "speed1 add tick remove"), (spec.IsActive, spec.Owner.Current("ATK"), cue.TakeCalls()));
        Assert.Contains(failing, Assert.Single(host.Entries).Text);

        void Call(string call)
        {
            if (call == failing)
                throw new InvalidOperationException(call);
        }
    }

    [Fact]
    public void A_task_that_throws_on_cancel_is_logged_and_the_other_clips_still_end()
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(10);
        Clip(asset, 0, 8);
        Clip(asset, 0, 9);
        (TimelineAbilitySpec spec, List<string> calls) = Play(asset);
        host.Step(0.1f);
        spec.UserData = (string call) => calls.Add(call == "end8" ? throw new InvalidOperationException(call) : call);
        spec.TryCancelAbility();
        Assert.Equal("end9", calls[^1]);
        Assert.Contains("end8", Assert.Single(host.Entries).Text);
    }

    [Fact]
    public void A_mark_with_a_null_cue_list_does_not_skip_the_frame()
    {
        using var host = new HeadlessHost();
        TimelineAbilityAsset asset = Timeline(5);
        Buff(asset, 1, 1);
        asset.InstantCues.Add(new() { markEvents = [new() { startFrame = 2, cues = null! }] });
        (TimelineAbilitySpec spec, _) = Play(asset);
        host.Step(1);
        Assert.Equal(10, spec.Owner.Current("ATK"));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void A_listener_that_throws_on_one_target_leaves_a_clip_effect_on_none()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent[] targets = [At("a", 3), At("b", 4)];
        foreach (AbilitySystemComponent target in targets)
        {
            target.GameplayEffectContainer.ResisterOnGameplayEffectAdd(_ => throw new InvalidOperationException("add"));
            target.GameplayEffectContainer.ResisterOnGamePlayEffectRemove(_ => throw new InvalidOperationException("remove"));
        }

        Play(SlowingClip(Box(5)));
        host.Step(0.1f);
        Assert.All(targets, target => Assert.Single(target.GameplayEffectContainer.GameplayEffects()));
        host.Step(1);
        Assert.All(targets, target => Assert.Empty(target.GameplayEffectContainer.GameplayEffects()));
        Assert.Equal(4, host.Entries.Count());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_effect_clip_skips_a_disabled_target_and_its_next_life(bool isReused)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent target = Entity("target");
        Play(SlowingClip(new CatchTarget()), target);
        target.SceneObject.Active = false;
        target.SceneObject.Active = isReused;
        host.Step(0.1f);
        Assert.Empty(target.GameplayEffectContainer.GameplayEffects());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_target_that_a_mark_has_killed_gets_none_of_its_other_effects(bool respawnsAtOnce)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent target = Entity("target");
        GameplayEffectAsset blow = EffectAsset("blow", EffectsDurationPolicy.Instant);
        blow.CueOnExecute = [DelegateCue.Make(_ =>
        {
            target.SceneObject.Active = false;
            target.SceneObject.Active = respawnsAtOnce;
        })];
        GameplayEffectAsset debuff = EffectAsset("debuff", EffectsDurationPolicy.Infinite, Change("ATK", GEOperation.Minus, 2));
        var mark = new ReleaseGameplayEffectMarkEvent { gameplayEffectAssets = [blow, debuff] };
        mark.SaveTargetCatcher(new CatchTarget());
        TimelineAbilityAsset asset = Timeline(1);
        asset.ReleaseGameplayEffect.Add(new() { markEvents = [mark] });
        (TimelineAbilitySpec spec, _) = Play(asset, target);
        host.Step(0.1f);
        target.SceneObject.Active = true;
        Assert.Empty(target.GameplayEffectContainer.GameplayEffects());

        mark.gameplayEffectAssets = [debuff];
        spec.TryActivateAbility();
        host.Step(0.1f);
        Assert.Equal(8, target.Current("ATK"));
    }

    [Fact]
    public void Selected_targets_keep_an_effect_for_the_length_of_its_clip()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent near = At("near", 3), far = At("far", 30);
        TimelineAbilityAsset asset = Timeline(10);
        var clip = new ReleaseDurationGameplayEffectClipEvent
        {
            startFrame = 1,
            durationFrame = 3,
            gameplayEffectAsset = EffectAsset("slow", EffectsDurationPolicy.Duration, Change("ATK", GEOperation.Add, 2)),
        };
        clip.gameplayEffectAsset.Duration = 0.01f;
        clip.SaveTargetCatcher(Box(5));
        asset.ReleaseDurationGameplayEffect.Add(new() { clipEvents = [clip] });
        (TimelineAbilitySpec spec, _) = Play(asset);
        host.Step(0.11f);
        Assert.Equal((12f, 10f), (near.Current("ATK"), far.Current("ATK")));
        host.Step(0.04f);
        Assert.Equal(10, near.Current("ATK"));

        spec.TryCancelAbility();
        spec.TryActivateAbility();
        host.Step(0.05f);
        spec.TryCancelAbility();
        Assert.Equal(10, near.Current("ATK"));
    }

    [Fact]
    public void Targets_are_recorded_and_replayed()
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent near = At("near", 3), far = At("far", 30), main = At("main", 60);
        TimelineAbilityAsset asset = Timeline(1);
        GameplayEffectAsset hit = EffectAsset("hit", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 10));
        var area = new ReleaseGameplayEffectMarkEvent { gameplayEffectAssets = [hit] };
        area.SaveTargetCatcher(Box(5));
        var single = new ReleaseGameplayEffectMarkEvent { gameplayEffectAssets = [hit, hit] };
        single.SaveTargetCatcher(new CatchTarget());
        asset.ReleaseGameplayEffect.Add(new() { markEvents = [area, single] });
        var recorded = new List<string>();
        TimelineAbilityPlayer<TimelineAbility>.OnTargetSelection =
            (_, name, targets) => recorded.Add(name + ":" + string.Join(",", targets.Select(target => target?.Name)));
        TimelineAbilityPlayer<TimelineAbility>.OnGetReplayTargets = (_, _) => [far, null];
        (TimelineAbilitySpec spec, _) = Play(asset, main);
        host.Step(0.1f);
        Assert.Equal(["skill:near", "skill:main"], recorded);
        Assert.Equal((90f, 100f, 80f), (near.Current("HP"), far.Current("HP"), main.Current("HP")));

        spec.Owner.IsReplay = true;
        spec.TryActivateAbility();
        host.Step(0.1f);
        Assert.Equal((2, 90f, 70f), (recorded.Count, near.Current("HP"), far.Current("HP")));
    }

    [Fact]
    public void The_game_s_checker_evaluates_a_mark_s_unlock_conditions()
    {
        using var host = new HeadlessHost();
        var mark = new ReleaseGameplayEffectMarkEvent { gameplayEffectAssets = [null!, null!, null!] };
        mark.unlockConditions = new UnlockConditionContainer
        {
            EnableUnlockConditions = true,
            Conditions = [new UnlockCondition { SkillId = 1, SkillLevel = 2 }],
        };
        Assert.True(mark.CheckUnlockConditions(Entity()));
        string? asked = null;
        ReleaseGameplayEffectMarkEvent.UnlockConditionChecker = (_, _, what) => (asked = what) == "";
        Assert.False(mark.CheckUnlockConditions(Entity()));
        Assert.Equal("Release Effect (3 effects)", asked);
        mark.unlockConditions.EnableUnlockConditions = false;
        Assert.True(mark.CheckUnlockConditions(Entity()));
    }

    [Fact]
    public void A_one_frame_cue_clip_is_added_ticked_and_removed_once()
    {
        using var host = new HeadlessHost();
        var cue = DataObject.Create<RecordingCue>();
        TimelineAbilityAsset asset = Timeline(10);
        asset.DurationalCues.Add(new() { clipEvents = [new() { startFrame = 2, durationFrame = 0, cue = cue }] });
        asset.manualEndAbility = true;
        (TimelineAbilitySpec spec, _) = Play(asset);
        host.Step(1);
        Assert.Equal("speed1 add tick remove", cue.TakeCalls());
        Assert.True(spec.IsActive);
        spec.TryEndAbility();
        Assert.Equal("", cue.TakeCalls());

        // Tags are tested at each use.
        cue.ImmunityTags = [Tag("Stealth")];
        spec.Owner.AddFixedTag(Tag("Stealth"));
        spec.TryActivateAbility();
        host.Step(1);
        Assert.Equal("", cue.TakeCalls());
    }

    [Fact]
    public void A_timeline_loads_from_a_bundle_and_plays()
    {
        using var host = new HeadlessHost();
        string path = Folders.Temporary + "/skills.bundle";
        Engine.Assets.Bundle.Write(path,
        [
            ("hit.data", """
                { "type": "GAS.Runtime.GameplayEffectAsset", "fields": { "AssetTags": ["Damage.Fire"],
                  "Modifiers": [{ "AttributeName": "AS_Fight.HP", "ModiferMagnitude": 5, "Operation": "Minus" }] } }
                """u8.ToArray()),
            ("skill.data", """
                { "type": "GAS.Runtime.TimelineAbilityAsset", "fields": { "UniqueName": "skill", "FrameCount": 5,
                  "ReleaseGameplayEffect": [{ "markEvents": [{ "startFrame": 1, "gameplayEffectAssets": ["@hit.data"],
                    "jsonTargetCatcher": { "Type": "GAS.Runtime.CatchTarget", "Data": "" } }] }],
                  "InstantTasks": [{ "markEvents": [{ "startFrame": 2, "InstantTasks": [
                    { "TaskData": { "Type": "Abilities.Tests.TimelineTests+MarkTask", "Data": "{\"name\":\"hello\"}" } },
                    { "TaskData": { "Type": "GAS.Runtime.Gone" } }] }] }] } }
                """u8.ToArray()),
        ]);
        AbilitySystemComponent target = Entity("target");
        var skill = Engine.Assets.Bundle.Open(path)!.Load<TimelineAbilityAsset>("skill.data")!;
        (TimelineAbilitySpec spec, List<string> calls) = Play(skill, target);
        host.Step(0.2f);
        Assert.Equal((95f, false), (target.Current("HP"), spec.IsActive));
        Assert.Equal(["hello2"], calls);
        Assert.Equal(["[MIR] InstantAbilityTask SonType not found: GAS.Runtime.Gone"], host.Entries.Select(entry => entry.Text));
        Assert.Equal("Damage.Fire",
            GameplayEffectCache.GetOrCreate(skill.ReleaseGameplayEffect[0].markEvents[0].gameplayEffectAssets[0]).TagContainer.AssetTags.Tags[0].Name);
    }

    [Theory]
    [InlineData("health bar")]
    [InlineData("recorder")]
    public void An_area_hit_reaches_every_target_even_if_a_listener_throws(string failing)
    {
        using var host = new HeadlessHost();
        AbilitySystemComponent[] targets = [Entity("a"), Entity("b"), Entity("c")];
        targets[0].AttrSet<AS_Fight>()!["HP"]!.RegisterPostCurrentValueChange((_, _, _) => Call("health bar"));
        TimelineAbilityPlayer<TimelineAbility>.OnTargetSelection = (_, _, _) => Call("recorder");
        var mark = new ReleaseGameplayEffectMarkEvent
        {
            gameplayEffectAssets = [EffectAsset("hit", EffectsDurationPolicy.Instant, Change("HP", GEOperation.Minus, 10))],
        };
        mark.SaveTargetCatcher(new CatchEveryone());
        TimelineAbilityAsset blast = Timeline(1);
        blast.ReleaseGameplayEffect.Add(new() { markEvents = [mark] });
        Entity("caster").GrantAbility(new TimelineAbility(blast)).TryActivateAbility();
        host.Step(0.1f);
        Assert.Equal([90, 90, 90], targets.Select(target => target.Current("HP")));

        void Call(string listener)
        {
            if (listener == failing)
                throw new InvalidOperationException(listener);
        }
    }

    private static void Mark(TimelineAbilityAsset asset, int frame)
    {
        var task = new InstantTaskData();
        task.Save(new MarkTask { frame = frame });
        asset.InstantTasks.Add(new() { markEvents = [new() { startFrame = frame, InstantTasks = [task] }] });
    }

    private static void Clip(TimelineAbilityAsset asset, int frame, int duration)
    {
        var task = new OngoingTaskData();
        task.Save(new ClipTask());
        asset.OngoingTasks.Add(new() { clipEvents = [new() { startFrame = frame, durationFrame = duration, ongoingTask = task }] });
    }

    private static void Buff(TimelineAbilityAsset asset, int frame, int duration)
    {
        GameplayEffectAsset buff = EffectAsset("buff", EffectsDurationPolicy.Duration, Change("ATK", GEOperation.Add, 2));
        buff.Duration = 0.01f;
        asset.BuffGameplayEffects.Add(new() { clipEvents = [new() { startFrame = frame, durationFrame = duration, gameplayEffect = buff }] });
    }

    private static TimelineAbilityAsset SlowingClip(TargetCatcherBase catcher)
    {
        GameplayEffectAsset slow = EffectAsset("slow", EffectsDurationPolicy.Infinite);
        var clip = new ReleaseDurationGameplayEffectClipEvent { startFrame = 1, durationFrame = 5, gameplayEffectAsset = slow };
        clip.SaveTargetCatcher(catcher);
        TimelineAbilityAsset asset = Timeline(10);
        asset.ReleaseDurationGameplayEffect.Add(new() { clipEvents = [clip] });
        return asset;
    }

    private static CatchAreaBox2D Box(float offset) => new() { offset = new(offset, 0), size = new(6, 2), checkLayer = LayerSet.All };

    private static AbilitySystemComponent At(string name, float x)
    {
        AbilitySystemComponent entity = Entity(name);
        entity.SceneObject.Add<Engine.Physics.Shape2D>();
        entity.Transform.Position = new(x, 0, 0);
        return entity;
    }

    private static (TimelineAbilitySpec Spec, List<string> Calls) Play(TimelineAbilityAsset asset, AbilitySystemComponent? target = null)
    {
        var spec = (TimelineAbilitySpec)Entity("caster").GrantAbility(new TimelineAbility(asset));
        var calls = new List<string>();
        spec.UserData = (string call) => calls.Add(call);
        spec.SetAbilityTarget(target);
        Assert.True(spec.TryActivateAbility());
        return (spec, calls);
    }

    internal sealed class MarkTask : InstantAbilityTask
    {
        public string name = "mark";
        public int frame = 2;

        public override void OnExecute() => ((Action<string>)_spec.UserData!)(name + frame);
    }

    internal sealed class ClipTask : OngoingAbilityTask
    {
        public override void OnStart(int startFrame) => Record("start" + startFrame);

        public override void OnEnd(int endFrame) => Record("end" + endFrame);

        public override void OnTick(int frameIndex, int startFrame, int endFrame) => Record("tick" + frameIndex);

        private void Record(string call) => ((Action<string>)_spec.UserData!)(call);
    }
}
