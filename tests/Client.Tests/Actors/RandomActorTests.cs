using Engine.Application;
using Engine.Scene;
using QUON.Common;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

/// <summary>
/// Characters, what hangs on them, and effects. Things are returned and destroyed without being detached, as expiring effects are. Nothing may end up
/// with another owner, and every load is answered at most once, and only to the one who asked.
/// </summary>
public sealed class RandomActorTests
{
    private const int Steps = 1500, MaxRented = 12;

    private static readonly string[] bodies = ["slim", "wide", "missing"], skeletons = ["hero", "hero", "HERO", "missing"], models = ["knight", "soldier", "missing"];

    private readonly List<Rental> actors = [], effects = [], torches = [];
    private readonly List<SimpleEntity> entities = [];
    private Random random = null!;
    private int answers;

    [Theory]
    [MemberData(nameof(Seeds.Few), MemberType = typeof(Seeds))]
    public void Whatever_hangs_on_a_character_stays_with_its_latest_owner(int seed)
    {
        random = new Random(seed);
        using var game = new GameActors();
        AddFlame();
        for (int step = 0; step < Steps; step++)
        {
            Act();
            if (random.Next(4) == 0)
                game.Host.Step(0.03f);
            Check();
        }

        foreach (Rental rental in (Rental[])[.. actors, .. effects, .. torches])
            End(rental, destroys: false);
        SimpleEntity.DestroyByList(entities);
        game.Host.Step(0.1f, 100);
        string[] errors = [.. game.Host.Entries.Where(entry => entry.Kind == LogKind.Exception).Select(entry => entry.Text + entry.StackTrace)];
        Assert.True(errors.Length == 0, string.Join(Environment.NewLine, errors));
        Assert.Empty(HeldKeys);
        Assert.Equal(0, Enum.GetValues<EParticleType>().Sum(type => ParticleManager.Instance.GetParticleCount(type, ParticleManager.EParticleState.State_All)));
        foreach (Transform holder in (Transform[])[ActorManager.Instance.rootTran, ParticleManager.Instance.activeRootTran])
            Assert.Empty(Enumerable.Range(0, holder.ChildCount).Select(i => $"{holder.Child(i)} {string.Join(' ', holder.Child(i).SceneObject.GetAll<Component>())}"));
        Assert.NotEqual(0, answers);
    }

    private void Check()
    {
        SceneObject[] shown =
        [
            .. entities.Select(entity => entity.GetSceneObj()).OfType<SceneObject>().Where(model => model != null),
            .. actors.Where(actor => actor.Holder is { loadSuccessed: true }).Select(actor => ModelOf(actor.Actor)),
            .. effects.Where(effect => effect.Object != null && effect.Object.Transform.ChildCount > 0).Select(effect => effect.Object.Transform.Child(0).SceneObject),
        ];
        Assert.Equal(shown.Length, shown.Distinct().Count());
        foreach (Rental rental in (Rental[])[.. actors, .. effects, .. torches])
        {
            if (rental.Object == null)
                continue;
            CharacterInstance? above = ActorAbove(rental.Object.Transform);
            // What waits for a model stays where it was.
            Assert.True(above == null || above == rental.Carrier?.Holder || above == rental.PlaceBefore, $"{rental.Object.Name} hangs on {above?.Name}");
        }
    }

    private static CharacterInstance? ActorAbove(Transform part)
    {
        for (Transform? above = part.Parent; above != null; above = above.Parent)
        {
            if (above.SceneObject.Get<CharacterInstance>() is { } actor)
                return actor;
        }

        return null;
    }

    private void Act()
    {
        switch (random.Next(21))
        {
            case 0 or 1 when actors.Count < MaxRented:
                CharacterInstance actor = Request(RandomLook(), fake: random.Next(4) == 0);
                Rental rented = Add(actors, actor.root);
                Listen(rented, actor);
                break;
            case 2 when effects.Count < MaxRented:
                ParticleInstance effect = RentFlame();
                Rental flame = Add(effects, effect.root);
                effect.AddLoadedCallBack(_ => Answer(flame));
                break;
            case 3 when torches.Count < MaxRented:
                Add(torches, new SceneObject("torch"));
                break;
            case 4 when Any(actors) is { } changed:
                changed.Actor.ChangeAllElement(RandomLook());
                Listen(changed, changed.Actor);
                break;
            case 5 when Any(actors) is { } hidden:
                hidden.Actor.ChangeUseFake(random.Next(2) == 0);
                break;
            case 6 or 7 when Any(actors) is { } carrier && Any(random.Next(2) == 0 ? effects : torches) is { } thing:
                thing.HangOn(carrier, carrier.Actor, () => carrier.Actor.AttachingSth(thing.Object.Transform, random.Next(6), Vector3.Zero));
                break;
            // Only older ones carry younger ones, so that they form no cycles.
            case 8 when Any(actors) is { } carrier && Any(actors) is { } rider && actors.IndexOf(carrier) < actors.IndexOf(rider):
                rider.HangOn(carrier, carrier.Actor, () =>
                    carrier.Actor.AttachingSth(random.Next(6), rider.Actor, Vector3.Zero, Vector3.Zero, attachPointName: "Grip"));
                break;
            case 9 when Any(actors) is { } carrier:
                if (random.Next(2) == 0)
                    carrier.Actor.TempUnAttachAll();
                else
                    carrier.Actor.UnAttachAll();
                break;
            case 10 when Any(effects) is { } played:
                ParticleInstance instance = played.Object.Get<ParticleInstance>()!;
                instance.SetDuration(random.Next(2) == 0, random.Next(2));
                if (random.Next(3) == 0)
                    instance.Stop(dealAnimator: random.Next(2) == 0);
                else
                    instance.Play();
                break;
            case 11 when Any(random.Next(2) == 0 ? effects : torches) is { } ended:
                End(ended, destroys: random.Next(4) == 0);
                break;
            case 12 or 13 when Any(actors) is { } removed:
                End(removed, destroys: random.Next(5) == 0);
                break;
            case 14 when Any(effects) is { } leaving:
                ParticleManager.Instance.AddCache(leaving.Object.Get<ParticleInstance>(), random.Next(3) * 0.05f, unFollow: random.Next(2) == 0);
                effects.Remove(leaving);
                break;
            case 15 when random.Next(5) == 0:
                ParticleManager.disableEffect = !ParticleManager.disableEffect;
                break;
            case 16 when entities.Count < MaxRented:
                SimpleEntity? made = null;
                made = SimpleEntity.Create(Any(models), Vector3.Zero, LoadCallBack: entity => AnswerEntity(entity, made));
                entities.Add(made);
                break;
            case 17 when entities.Count > 0:
                SimpleEntity changing = entities[random.Next(entities.Count)];
                changing.ChangeModel(Any(models), entity => AnswerEntity(entity, changing));
                break;
            case 18 when entities.Count > 0 && Any(random.Next(2) == 0 ? effects : torches) is { } thing:
                SimpleEntity holder = entities[random.Next(entities.Count)];
                thing.HangOn(null, holder, () => holder.AttachingSth(thing.Object.Transform, random.Next(6), Vector3.Zero));
                break;
            case 19 when entities.Count > 0:
                SimpleEntity dropped = entities[random.Next(entities.Count)];
                entities.Remove(dropped);
                SimpleEntity.Destroy(dropped, isDestroy: random.Next(4) == 0);
                break;
            case 20 when random.Next(20) == 0:
                // The game returns what it has rented afterwards.
                MgrBase.ClearAndReturnLogin();
                break;
        }
    }

    private void AnswerEntity(SimpleEntity answered, SimpleEntity? expected)
    {
        answers++;
        Assert.True(expected is null || answered == expected && entities.Contains(answered), "An entity was answered after its end.");
    }

    private void End(Rental rental, bool destroys)
    {
        rental.IsOver = true;
        actors.Remove(rental);
        effects.Remove(rental);
        torches.Remove(rental);
        if (rental.Object == null)
            return;
        if (destroys || rental.Object.Name == "torch")
            EngineObject.DestroyNow(rental.Object);
        else if (rental.Object.Get<ParticleInstance>() is { } effect)
            ParticleManager.Instance.AddCache(effect);
        else
            ActorManager.Instance.RemoveInstance(rental.Actor);
    }

    private void Listen(Rental rental, CharacterInstance actor)
    {
        bool isAnswered = false;
        actor.AddLoadedCallBack(() =>
        {
            Assert.False(isAnswered, "answered twice");
            isAnswered = true;
            Answer(rental);
        });
    }

    private void Answer(Rental rental)
    {
        answers++;
        Assert.False(rental.IsOver, $"{rental.Object} was answered after its return");
    }

    private static Rental Add(List<Rental> list, SceneObject o)
    {
        var rental = new Rental(o);
        list.Add(rental);
        return rental;
    }

    private Rental? Any(List<Rental> list)
    {
        list.RemoveAll(static rental => rental.Object == null);
        return list.Count == 0 ? null : list[random.Next(list.Count)];
    }

    private ActorResDataBase RandomLook() => random.Next(3) == 0
        ? new SimpleActorElementData(Any(models))
        : Look(Any(bodies), null, Any(skeletons));

    private T Any<T>(T[] items) => items[random.Next(items.Length)];

    private sealed class Rental(SceneObject o)
    {
        private IModelCommonBase? carriedBy;

        public SceneObject Object => o;

        public CharacterInstance Actor => o.Get<CharacterInstance>()!;

        /// <summary>The actor; null once it has been destroyed.</summary>
        public CharacterInstance? Holder => o == null ? null : Actor;

        public Rental? Carrier { get; private set; }

        /// <summary>Where it was once it had been attached: elsewhere if the carrier had no model yet.</summary>
        public CharacterInstance? PlaceBefore { get; private set; }

        public bool IsOver { get; set; }

        public void HangOn(Rental? carrier, IModelCommonBase model, Func<int> attach)
        {
            carriedBy?.UnAttachSth(o.Transform);
            carriedBy = model;
            if (attach() != CActorAttachData.UN_VALID_ID)
                Carrier = carrier;
            PlaceBefore = ActorAbove(o.Transform);
        }
    }
}
