using static Abilities.Tests.Fixture;

namespace Abilities.Tests;

/// <summary>Entities of a pool strengthen each other by their own strength, and leave the game in the middle of it.</summary>
public sealed class RandomTrackingTests
{
    private const int Entities = 5, Calls = 600, MaxEffects = 6;

    private readonly List<AbilitySystemComponent> entities = [];
    private readonly List<Help> given = [];
    private readonly GameplayEffect[] effects = new GameplayEffect[2];
    private Random random = new();
    private bool isInside;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Help_follows_its_giver(int seed)
    {
        random = new Random(seed);
        using var host = new HeadlessHost();
        for (int i = 0; i < effects.Length; i++)
        {
            var half = DataObject.Create<AttributeBasedModCalculation>();
            half.captureType = AttributeBasedModCalculation.GEAttributeCaptureType.Track;
            half.attributeCalcType = (AttributeBasedModCalculation.GEAttributeCalcType)i;
            (half.attributeName, half.k) = ("AS_Fight.ATK", 0.5f);
            half.OnAttributeNameChanged();
            effects[i] = new GameplayEffect(new InfiniteGameplayEffectData("help" + i, 0) { Modifiers = [Change("ATK", GEOperation.Add, 0, half)] });
        }

        for (int i = 0; i < Entities; i++)
        {
            entities.Add(MakeEntity("entity" + i));
        }

        for (int i = 0; i < Calls; i++)
        {
            Act();
            if (random.Next(8) == 0)
                host.Step();
            foreach (AbilitySystemComponent entity in entities.Where(entity => entity.SceneObject.Active))
                Assert.Equal(entity.Base("ATK") + given.Where(help => ReferenceEquals(help.To, entity)).Sum(help => help.Value / 2), entity.Current("ATK"), 0.01f);
        }

        Assert.Empty(host.Entries);
    }

    private AbilitySystemComponent MakeEntity(string name)
    {
        AbilitySystemComponent entity = Entity(name);
        entity.AttrSet<AS_Fight>()!["ATK"]!.RegisterPostCurrentValueChange((_, _, _) => React());
        return entity;
    }

    private void Act()
    {
        int index = random.Next(Entities);
        AbilitySystemComponent entity = entities[index];
        switch (random.Next(6))
        {
            case 0:
                SwitchOff(entity);
                break;
            case 1:
                entity.SceneObject.Active = true;
                break;
            case 2 when random.Next(8) == 0:
                given.RemoveAll(help => ReferenceEquals(help.To, entity));
                entities[index] = MakeEntity(entity.Name);
                EngineObject.DestroyNow(entity.SceneObject);
                break;
            case 2 or 3:
                Strengthen(entity);
                break;
            case 4 when given.FindLast(help => ReferenceEquals(help.To, entity)) is { } last:
                given.Remove(last);
                entity.RemoveGameplayEffect(last.Spec);
                break;
            // Help goes to later entities only, so that nobody depends on themselves.
            case 5 when index > 0 && entities[random.Next(index)] is var giver && giver.SceneObject.Active && entity.SceneObject.Active
                && given.Count(help => ReferenceEquals(help.To, entity)) < MaxEffects:
                int kind = random.Next(effects.Length);
                var help = new Help(giver, entity, isBase: kind == (int)AttributeBasedModCalculation.GEAttributeCalcType.Base);
                given.Add(help);
                help.Spec = giver.ApplyGameplayEffectTo(effects[kind], entity)!;
                break;
        }
    }

    private void SwitchOff(AbilitySystemComponent entity)
    {
        given.RemoveAll(help => ReferenceEquals(help.To, entity));
        entity.SceneObject.Active = false;
    }

    // An entity that is off isn't computed.
    private void Strengthen(AbilitySystemComponent entity)
    {
        if (entity.SceneObject.Active)
            entity.SetBase("ATK", random.Next(100));
    }

    private void React()
    {
        if (isInside || random.Next(4) > 0)
            return;
        isInside = true;
        int index = random.Next(Entities);
        if (random.Next(2) == 0)
            SwitchOff(entities[index]);
        else
            Strengthen(entities[index]);
        isInside = false;
    }

    private sealed class Help(AbilitySystemComponent from, AbilitySystemComponent to, bool isBase)
    {
        public AbilitySystemComponent To => to;

        public GameplayEffectSpec Spec { get; set; } = null!;

        public float Value => isBase ? from.Base("ATK") : from.Current("ATK");
    }
}
