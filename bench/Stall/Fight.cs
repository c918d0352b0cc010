using Engine.Physics;
using Engine.Scene;
using GAS.Runtime;
using QUON.Common;
using static Bench.Fighters;

namespace Bench.Stall;

/// <summary>100 entities that hit whoever stands near them, about once a second. The dead go back to their pool, and others take their places.</summary>
internal sealed class Fight : IGamePart
{
    private const int Side = 10;
    private const float Health = 300;

    private readonly SceneObject?[] places = new SceneObject?[Side * Side];
    private readonly TimelineAbilityAsset slash = Slash();
    private readonly SceneObjectPool pool;
    private int deaths;

    public Fight()
    {
        var template = new SceneObject("fighter") { Active = false };
        template.Add<Shape2D>();
        template.Add<AbilitySystemComponent>();
        pool = ObjectPoolManager.instance.CreatePool(template, cullAbove: places.Length)!;
        pool.InitCallBack = fighter =>
        {
            var entity = fighter.Get<AbilitySystemComponent>()!;
            entity.Init(null, [typeof(S)], [slash], 1);
            entity.AttrSet<S>()!["A0"]!.RegisterPostBaseValueChange(OnHealthChanged);
        };
    }

    public string Summary => $"{deaths:N0} deaths";

    public void Step(int frame)
    {
        for (int i = 0; i < places.Length; i++)
        {
            SceneObject fighter = places[i] ??= Spawn(i);
            if ((frame + i) % 60 == 0)
                fighter.Get<AbilitySystemComponent>()!.TryActivateAbility(slash.UniqueName);
        }
    }

    private static TimelineAbilityAsset Slash()
    {
        var hit = DataObject.Create<GameplayEffectAsset>();
        (hit.Name, hit.DurationPolicy, hit.Modifiers) = ("hit", EffectsDurationPolicy.Instant, [Add("S.A0", -5)]);
        var burn = DataObject.Create<GameplayEffectAsset>();
        (burn.Name, burn.DurationPolicy, burn.Duration, burn.Period, burn.PeriodExecution) = ("burn", EffectsDurationPolicy.Duration, 1, 0.25f, hit);
        burn.GrantedTags = [new GameplayTag("State.Burning")];
        burn.Modifiers = [Add("S.A1", -1)];

        var swing = new ReleaseGameplayEffectMarkEvent { startFrame = 10, gameplayEffectAssets = [hit, burn] };
        swing.SaveTargetCatcher(new CatchAreaCircle2D { radius = 1, centerType = EffectCenterType.SelfOffset, checkLayer = LayerSet.All });
        var slash = DataObject.Create<TimelineAbilityAsset>();
        (slash.UniqueName, slash.FrameCount) = ("slash", 20);
        slash.ReleaseGameplayEffect.Add(new() { markEvents = [swing] });
        return slash;
    }

    private SceneObject Spawn(int place)
    {
        SceneObject fighter = pool.NextAvailableObject()!;
        fighter.Transform.Position = new(place % Side, place / Side, 0);
        fighter.Get<AbilitySystemComponent>()!.AttrSet<S>()!.ChangeAttributeBase("A0", Health);
        return fighter;
    }

    private void OnHealthChanged(AttributeBase health, float old, float value)
    {
        if (value > 0 || health.Owner is not { } entity || Array.IndexOf(places, entity.SceneObject) is not (>= 0 and var place))
            return;
        deaths++;
        places[place] = null;
        pool.ReturnObjectToPool(entity.SceneObject);
    }
}
