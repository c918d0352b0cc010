namespace Abilities.Tests;

/// <summary>Factory helpers for entities, effects and abilities.</summary>
internal static class Fixture
{
    public static AbilitySystemComponent Entity(string name = "entity", params GameplayTag[] tags)
    {
        var entity = new SceneObject(name).Add<AbilitySystemComponent>();
        entity.Init(tags, [typeof(AS_Fight)], null, 1);
        return entity;
    }

    public static float Current(this AbilitySystemComponent entity, string attribute) => entity.GetAttributeCurrentValue("AS_Fight", attribute)!.Value;

    public static float Base(this AbilitySystemComponent entity, string attribute) => entity.GetAttributeBaseValue("AS_Fight", attribute)!.Value;

    public static void SetBase(this AbilitySystemComponent entity, string attribute, float value) =>
        entity.AttrSet<AS_Fight>()!.ChangeAttributeBase(attribute, value);

    public static GameplayTag Tag(string name) => new(name);

    public static GameplayEffectModifier Change(string attribute, GEOperation operation, float magnitude, ModifierMagnitudeCalculation? mmc = null) =>
        new("AS_Fight." + attribute, magnitude, operation, mmc);

    public static GameplayEffect Hit(float damage) => new(new InstantGameplayEffectData("hit") { Modifiers = [Change("HP", GEOperation.Minus, damage)] });

    /// <summary>An infinite effect that modifies one attribute.</summary>
    public static GameplayEffect Buff(string attribute, GEOperation operation, float magnitude) =>
        new(new InfiniteGameplayEffectData("buff", 0) { Modifiers = [Change(attribute, operation, magnitude)] });

    /// <summary>An effect that lasts some seconds and grants the tag State.NAME meanwhile.</summary>
    public static GameplayEffect Timed(string name, float seconds, params GameplayEffectModifier[] modifiers) =>
        new(new DurationalGameplayEffectData(name, 0, seconds) { GrantedTags = [Tag("State." + name)], Modifiers = modifiers });

    public static GameplayEffectAsset EffectAsset(string name, EffectsDurationPolicy policy, params GameplayEffectModifier[] modifiers)
    {
        var asset = DataObject.Create<GameplayEffectAsset>();
        asset.Name = name;
        asset.DurationPolicy = policy;
        asset.Modifiers = modifiers;
        return asset;
    }

    /// <summary>The asset of an ability "skill" that lasts this many frames.</summary>
    public static TimelineAbilityAsset Timeline(int frames)
    {
        var asset = DataObject.Create<TimelineAbilityAsset>();
        (asset.UniqueName, asset.FrameCount) = ("skill", frames);
        return asset;
    }

    public static PlainAbilityAsset AbilityAsset(string name, params string[] tags)
    {
        var asset = DataObject.Create<PlainAbilityAsset>();
        asset.UniqueName = name;
        asset.AssetTags = Array.ConvertAll(tags, Tag);
        return asset;
    }

    public static PlainAbilitySpec Grant(this AbilitySystemComponent entity, AbilityAsset asset) =>
        (PlainAbilitySpec)entity.GrantAbility(new PlainAbility(asset));
}

internal sealed class PlainAbilityAsset : AbilityAssetT<PlainAbility>;

/// <summary>An ability whose spec records its lifecycle calls.</summary>
internal sealed class PlainAbility(AbilityAsset asset) : AbstractAbility<PlainAbilityAsset>(asset)
{
    public override AbilitySpec CreateSpec(AbilitySystemComponent owner) => new PlainAbilitySpec(this, owner);
}

internal sealed class PlainAbilitySpec(PlainAbility ability, AbilitySystemComponent owner) : AbilitySpec<PlainAbility>(ability, owner)
{
    public List<string> Calls { get; } = [];

    public Action? Ticked { get; set; }

    public string TakeCalls()
    {
        string text = string.Join(" ", Calls);
        Calls.Clear();
        return text;
    }

    public override void ActivateAbility(params object[] args) => Calls.Add("activate" + string.Concat(args));

    public override void CancelAbility() => Calls.Add("cancel");

    public override void EndAbility() => Calls.Add("end");

    protected override void AbilityTick()
    {
        Calls.Add("tick");
        Ticked?.Invoke();
    }
}

/// <summary>Selects all other entities that are switched on.</summary>
internal sealed class CatchEveryone : TargetCatcherBase
{
    protected override void CatchTargetsNonAlloc(AbilitySystemComponent? mainTarget, List<AbilitySystemComponent?> results) =>
        results.AddRange(GameplayAbilitySystem.GAS.AbilitySystemComponents.Where(entity => entity != Owner));
}

/// <summary>An instant cue that invokes a delegate.</summary>
internal sealed class DelegateCue : GameplayCueInstant
{
    [NotStored] public Action<GameplayCueParameters> Act = _ => { };

    public static DelegateCue Make(Action<GameplayCueParameters> act)
    {
        var cue = Create<DelegateCue>();
        cue.Act = act;
        return cue;
    }

    public override GameplayCueInstantSpec CreateSpec(GameplayCueParameters parameters) => new Spec(this, parameters);

    private sealed class Spec(DelegateCue cue, GameplayCueParameters parameters) : GameplayCueInstantSpec<DelegateCue>(cue, parameters)
    {
        public override void Trigger() => cue.Act(_parameters);
    }
}

/// <summary>A durational cue that records its calls.</summary>
internal sealed class RecordingCue : GameplayCueDurational
{
    [NotStored] public List<string> Calls = [];
    [NotStored] public Action? Creating;

    public string TakeCalls()
    {
        string text = string.Join(" ", Calls);
        Calls.Clear();
        return text;
    }

    public override GameplayCueDurationalSpec CreateSpec(GameplayCueParameters parameters)
    {
        Creating?.Invoke();
        return new Spec(this, parameters);
    }

    private sealed class Spec(RecordingCue cue, GameplayCueParameters parameters) : GameplayCueDurationalSpec<RecordingCue>(cue, parameters)
    {
        public override void SetSpeed(float speed) => cue.Calls.Add("speed" + speed);

        public override void OnAdd() => cue.Calls.Add("add");

        public override void OnRemove() => cue.Calls.Add("remove");

        public override void OnGameplayEffectActivate() => cue.Calls.Add("activate");

        public override void OnGameplayEffectDeactivate() => cue.Calls.Add("deactivate");

        public override void OnTick() => cue.Calls.Add("tick");
    }
}
