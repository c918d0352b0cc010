using Engine.Scene;
using GAS.Runtime;

namespace Bench;

/// <summary>Entities with the attributes S.A0 to S.A39, which all start at 100, and effects on them.</summary>
internal static class Fighters
{
    public static AbilitySystemComponent Entity(string name)
    {
        var entity = new SceneObject(name).Add<AbilitySystemComponent>();
        entity.Init(null, [typeof(S)], null, 1);
        return entity;
    }

    public static GameplayEffectModifier Add(string attribute, float amount) => new(attribute, amount, GEOperation.Add, null);

    public static GameplayEffect Lasting(string name, string tag, float period, params string[] attributes) => new(
        new DurationalGameplayEffectData(name, period, 1e9f)
        {
            GrantedTags = tag.Length > 0 ? [new GameplayTag(tag)] : [],
            Modifiers = [.. attributes.Select(attribute => Add(attribute, 1))],
            PeriodExecution = new InstantGameplayEffectData("bite") { Modifiers = [Add("S.A0", -0.1f)] },
        });

    public sealed class S : CustomAttrSet
    {
        public S()
        {
            for (int i = 0; i < 40; i++)
                AddAttribute(new AttributeBase("S", "A" + i, 100));
        }
    }
}
