/*
 * Measures the ability system's tick, effect application, activation checks, tag checks and box
 * queries. Each setup method calls Fill, which creates the host and all the objects the benchmarks
 * read from fields. The setups that name a target serve the two tick benchmarks with a crowd of
 * fighters, and the one without a target serves the rest. The fighters are kept in no field: the
 * tick benchmarks reach them only through the global system. The nested Plain types form a skill
 * without behaviour, so that CanActivate can be timed alone.
 */
using BenchmarkDotNet.Attributes;
using Engine.Hosting;
using Engine.Physics;
using Engine.Scene;
using GAS;
using GAS.Runtime;
using static Bench.Fighters;

namespace Bench;

/// <summary>The ability system's hot paths, each with entities of 40 attributes.</summary>
[MemoryDiagnoser]
public class AbilityBench
{
    /// <summary>
    /// Number 19 is the last index of the tag loop in Fill, so a change to that loop's count must
    /// be matched here.
    /// </summary>
    private readonly GameplayTagSet wanted = new(new GameplayTag("Fixed.T19"), new GameplayTag("Granted.T19"));
    private readonly List<AbilitySystemComponent?> caught = [];

    private HeadlessHost host = null!;
    private AbilitySystemComponent attacker = null!, target = null!, loaded = null!;
    private GameplayEffect hit = null!, heal = null!, buff = null!;
    private CatchAreaBox2D box = null!;
    private PlainSpec button = null!;

    [GlobalSetup(Target = nameof(Fight))]
    public void FillFight() => Fill(fighters: 500, marks: 10);

    /// <summary>
    /// Without effects the tick is mostly timeline work: 200 fighters with 50 marks make 10,000
    /// marks.
    /// </summary>
    [GlobalSetup(Target = nameof(Timelines))]
    public void FillTimelines() => Fill(fighters: 200, marks: 50, abilities: 1, effects: 0);

    [GlobalSetup]
    public void FillOne() => Fill(fighters: 0, marks: 0);

    [GlobalCleanup]
    public void End() => host.Dispose();

    /// <summary>One tick of 500 entities, each with 3 running abilities and 10 effects, 2 of them periodic.</summary>
    [Benchmark]
    public void Fight() => GameplayAbilitySystem.GAS.Tick();

    /// <summary>A tick of 200 timelines of 50 marks.</summary>
    [Benchmark]
    public void Timelines() => GameplayAbilitySystem.GAS.Tick();

    /// <summary>Hits that change the target's value each time: a sum of hits alone would soon be too large to change.</summary>
    [Benchmark(OperationsPerInvoke = 10_000)]
    public void Hit()
    {
        // The count must equal OperationsPerInvoke, by which the measured time is divided. Fill's
        // single hit takes a first value v to v - 1; the loop then alternates between v - 2 and v
        // - 1 and ends where it began.
        for (int i = 0; i < 10_000; i++)
            attacker.ApplyGameplayEffectTo(i % 2 == 0 ? hit : heal, target);
    }

    /// <summary>Applies and removes an effect on an entity that already has 20 effects with 5 modifiers each.</summary>
    [Benchmark]
    public void ApplyAndRemove() => loaded.RemoveGameplayEffect(loaded.ApplyGameplayEffectToSelf(buff)!);

    /// <summary>Ten CanActivate checks, as ten skill buttons make in one frame.</summary>
    [Benchmark]
    public int TenCanActivateChecks()
    {
        int free = 0;
        // Nothing activates the skill between the checks, so its cost and cooldown are not applied
        // and all ten see the same state. Returning the count keeps the results in use.
        for (int i = 0; i < 10; i++)
            free += button.CanActivate() == AbilityActivateResult.Success ? 1 : 0;
        return free;
    }

    /// <summary>Checks two tags on an entity with 20 fixed and 20 granted tags.</summary>
    [Benchmark]
    public bool HasTags() => loaded.HasAllTags(wanted);

    /// <summary>A box overlap query among 500 shapes.</summary>
    [Benchmark]
    public int BoxQuery()
    {
        box.CatchTargetsNonAllocSafe(null, caught);
        return caught.Count;
    }

    /// <summary>
    /// The counts scale only the crowd. The attacker, the target, the loaded entity and the 500
    /// shapes are created in every setup.
    /// </summary>
    private void Fill(int fighters, int marks, int abilities = 3, int effects = 10)
    {
        host = new HeadlessHost();
        var lasting = new List<GameplayEffect>();
        // The same effect objects are applied to all fighters. Only indexes 0 and 1 get the period
        // of 0.1; with a count of zero the list stays empty and the fighters get no effects.
        for (int i = 0; i < effects; i++)
            lasting.Add(Lasting("effect" + i, "Effect.E" + i, i < 2 ? 0.1f : 0, "S.A0"));
        for (int i = 0; i < fighters; i++)
        {
            AbilitySystemComponent fighter = Entity("fighter" + i);
            for (int ability = 0; ability < abilities; ability++)
            {
                // The largest possible frame count keeps a timeline from reaching its end during
                // the measurement.
                var asset = DataObject.Create<TimelineAbilityAsset>();
                (asset.UniqueName, asset.FrameCount) = ("ability" + ability, int.MaxValue);
                // Mark n starts at frame n in an entry of its own, so 50 marks occupy frames 0 to
                // 49.
                for (int mark = 0; mark < marks; mark++)
                    asset.InstantTasks.Add(new() { markEvents = [new() { startFrame = mark, InstantTasks = [new()] }] });
                fighter.GrantAbility(new TimelineAbility(asset));
                fighter.TryActivateAbility("ability" + ability);
            }

            lasting.ForEach(effect => fighter.ApplyGameplayEffectToSelf(effect));
        }

        attacker = Entity("attacker");
        target = Entity("target");
        hit = new GameplayEffect(new InstantGameplayEffectData("hit") { Modifiers = [Add("S.A1", -1)] });
        heal = new GameplayEffect(new InstantGameplayEffectData("heal") { Modifiers = [Add("S.A1", 1)] });
        // From here on the value always differs from the first one, as in a fight.
        attacker.ApplyGameplayEffectTo(hit, target);

        loaded = Entity("loaded");
        // Gives 20 fixed tags and 20 effects that each grant one tag and modify the same five
        // attributes, 100 modifiers in total.
        for (int i = 0; i < 20; i++)
        {
            loaded.AddFixedTag(new GameplayTag("Fixed.T" + i));
            loaded.ApplyGameplayEffectToSelf(Lasting("load" + i, "Granted.T" + i, 0, "S.A1", "S.A2", "S.A3", "S.A4", "S.A5"));
        }

        // Modifies S.A6, which none of the 20 effects above touches.
        buff = Lasting("buff", "", 0, "S.A6");

        var skill = DataObject.Create<PlainAsset>();
        skill.UniqueName = "skill";
        skill.Cost = DataObject.Create<GameplayEffectAsset>();
        skill.Cooldown = DataObject.Create<GameplayEffectAsset>();
        skill.Cost.Modifiers = [Add("S.A1", -1)];
        (skill.Cooldown.DurationPolicy, skill.Cooldown.GrantedTags) = (EffectsDurationPolicy.Duration, [new GameplayTag("CD")]);
        // The cast depends on Plain.CreateSpec returning a PlainSpec.
        button = (PlainSpec)loaded.GrantAbility(new Plain(skill));

        for (int i = 0; i < 500; i++)
        {
            var shape = new SceneObject("shape" + i).Add<Shape2D>();
            shape.Transform.Position = new(i, 0, 0);
            shape.SceneObject.Add<AbilitySystemComponent>().Enabled = false;
        }

        // The shapes stand one unit apart on the x axis, so only the centres from 245 to 255, 11
        // of 500, lie within this box.
        box = new CatchAreaBox2D { offset = new(250, 0), size = new(10, 10), centerType = EffectCenterType.WorldSpace, checkLayer = LayerSet.All };
        host.Step();
    }

    private sealed class PlainAsset : AbilityAssetT<Plain>;

    private sealed class Plain(AbilityAsset asset) : AbstractAbility<PlainAsset>(asset)
    {
        public override AbilitySpec CreateSpec(AbilitySystemComponent owner) => new PlainSpec(this, owner);
    }

    /// <summary>
    /// CanActivate is not overridden, so the benchmark times the inherited check.
    /// </summary>
    private sealed class PlainSpec(Plain ability, AbilitySystemComponent owner) : AbilitySpec<Plain>(ability, owner)
    {
        public override void ActivateAbility(params object[] args) { }

        public override void CancelAbility() { }

        public override void EndAbility() { }
    }
}
