/*
 * Drives characters, props and light entities through 10,000 randomly picked actions and checks
 * that nothing leaks. The lists here mirror what is alive: Create, Attach and UseEntity add to
 * them, and Forget takes actors out and marks their callbacks as overdue. Every 100 steps the
 * pools are checked and assets unloaded, and StepFrame compares finished characters with the look
 * last asked for. At the end everything is built, removed and unloaded, after which no hold, scene
 * object or asset request may be left.
 */
using BrennAsset;
using Engine.Animation;
using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

/// <summary>Random use of characters, items and light entities while loads finish late, fail or are unloaded again.</summary>
public sealed class ActorStressTests : IDisposable
{
    private const int Steps = 10_000;
    private const int MaxAlive = 20;

    /// <summary>
    /// "hero" is listed twice to be drawn more often, and "HERO" is the same asset in another
    /// spelling. Two of the five keys make the whole character fail.
    /// </summary>
    private static readonly string[] skeletons = ["hero", "hero", "HERO", "missing", "broken"];
    private static readonly string[] bodies = ["slim", "wide", "Slim", "missing"];
    private static readonly string[] models = ["knight", "soldier", "sword", "missing", "broken"];

    private readonly GameActors game = new();
    /// <summary>
    /// The fixed seed gives the same sequence of numbers in each run. One more or one fewer draw
    /// anywhere shifts all choices after it.
    /// </summary>
    private readonly Random random = new(14);
    private readonly List<CharacterInstance> characters = [];
    // Attached to characters but never carrying anything, so that attachments form no cycles.
    private readonly List<ActorInstance> props = [];
    private readonly List<SimpleEntity> entities = [];
    /// <summary>
    /// The look last requested for each character. Forget leaves entries here, but CheckLooks goes
    /// through the characters list and so doesn't read them.
    /// </summary>
    private readonly Dictionary<CharacterInstance, ActorResDataBase> looks = [];
    private readonly List<Expectation> expectations = [];

    public void Dispose() => game.Dispose();

    [Fact]
    public void Ten_thousand_random_steps_leak_nothing_and_call_back_at_most_once()
    {
        // Actors removed through ActorManager reach Forget by way of this static hook alone;
        // without it they would stay in the lists and be used after their removal.
        ActorInstance.s_ClearActorFxFunc = Forget;
        // Repeated entries act as weights: of 13 slots Create has two and Attach one, so
        // characters are created in about 15% of the steps.
        Action[] actions = [Create, Create, ChangeLook, ChangeLook, Attach, Detach, ToggleFake, Remove, Remove, UseEntity, UseEntity, StepFrame, StepFrame];
        for (int step = 1; step <= Steps; step++)
        {
            Pick(actions)();
            if (step % 100 != 0)
                continue;
            CheckPools();
            Unload();
        }

        foreach (CharacterInstance character in characters)
            character.ChangeUseFake(use_fake: false);
        // CheckLooks skips characters that are still loading, so they are all built before its
        // last run.
        foreach (CharacterInstance character in characters)
            game.Built(character);
        CheckLooks();
        // The actors are copied into a new array because removing one calls Forget, which changes
        // both lists during the loop.
        foreach (ActorInstance actor in (ActorInstance[])[.. characters, .. props])
            ActorManager.Instance.RemoveInstance(actor);
        SimpleEntity.DestroyByList(entities);
        game.Host.Step();

        CheckPools();
        Assert.Empty(HeldKeys);
        Assert.Equal((0, 0), (ActorManager.Instance.rootTran.ChildCount, SimpleEntity.GetDefaultParent().ChildCount));
        Unload();
        // Requests may outlast the call to Unload, so frames are run until none is left before the
        // scene is searched.
        game.Host.WaitUntil(() => BrennAssets.GetDefaultPackage()!.GetAssetSystemImpl()!.AssetRequests.Count == 0);
        // Inactive objects are included, so clones that are still waiting in a pool would be found
        // too.
        Assert.DoesNotContain(SceneObject.FindAll<Component>(inactive: true), part => part is Renderer or Animator or CharacterBoneInfo);
        // Besides exceptions, any log entry with "count" in its text fails the test, in whatever
        // case, so an innocent message with that word would do so as well.
        Assert.DoesNotContain(game.Host.Entries, entry => entry.Kind == LogKind.Exception || entry.Text.Contains("count", StringComparison.OrdinalIgnoreCase));
        Assert.DoesNotContain(expectations, expectation => expectation.Calls > 1 || expectation.CameAfterRemoval);
        // More than 100 callbacks must have come exactly once. Otherwise the check above would
        // also pass if no callback ever ran.
        Assert.True(expectations.Count(expectation => expectation.Calls == 1) > Steps / 100);
    }

    private static void CheckPools()
    {
        // The last line asks for the pool of each model name; OfType drops the nulls of names that
        // have none.
        SceneObjectPool[] pools =
        [
            .. ActorBoneRes.GetInstance().GetPoolMap().Values,
            .. ActorMeshRes.GetInstance().GetPoolMap().Values,
            .. ActorSceneObjectRes.GetInstance().GetPoolMap().Values,
            .. models.Select(SimpleModelResLoaderMgr.GetInstance().GetPool).OfType<SceneObjectPool>(),
        ];
        // Shared by all pools, so a clone that sits twice in one pool or in two different ones is
        // noticed.
        HashSet<SceneObject> seen = [];
        foreach (SceneObjectPool pool in pools)
        {
            SceneObject fresh = pool.Instantiate()!;
            // All cached clones are taken out before the first goes back; returning them one by
            // one could hand out the same clone again.
            SceneObject[] cached = [.. Enumerable.Range(0, pool.cacheCount).Select(_ => pool.GetFromCache()!)];
            foreach (SceneObject clone in cached)
            {
                Assert.True(seen.Add(clone) && clone.Transform.Parent!.Name == "Pool_Root");
                // Compares the names of all descendants and the mesh with those of a new instance.
                // An attachment left on a returned clone would show up as an extra name.
                Assert.Equal(Describe(fresh), Describe(clone));
                pool.ReturnObjectToPool(clone);
            }

            EngineObject.DestroyNow(fresh);
        }

        // "Head" is left out because a baked model keeps the bone objects that it has once bound.
        static string Describe(SceneObject model) =>
            string.Join(' ', model.GetAllBelow<Transform>(inactive: true).Skip(1).Select(child => child.Name).Where(name => name != "Head"))
            + model.Get<DrawnSkin>()?.Mesh!.Name;
    }

    private void CheckLooks()
    {
        foreach (CharacterInstance character in characters)
        {
            // Passes over characters without a build, those still loading, and simple models,
            // which have no skeleton or body to compare.
            if (character.mActorAssemble is not { } build || ActorAssembleMgr.Instance.IsWaitLoading(build) || looks[character] is not ActorResData look)
                continue;
            Assert.Equal(look.ActorBone is "missing" or "broken", character.loadFailed);
            string body = look.GetElementData(EActorElementType.Actor_Body)!.mesh!;
            string? shown = PartOf(character, EActorElementType.Actor_Body)?.Get<DrawnSkin>()!.Mesh!.Name;
            // A failed skeleton or a missing body must show no mesh at all. Case is ignored
            // because the key "slim" stands for the mesh "Slim".
            Assert.Equal(character.loadFailed || body == "missing" ? null : body, shown, ignoreCase: true);
        }
    }

    private void StepFrame()
    {
        game.Host.Step(0.03f);
        CheckLooks();
    }

    private void Create()
    {
        if (characters.Count >= MaxAlive)
            return;
        ActorResDataBase look = RandomLook();
        CharacterInstance character = Request(look, fake: random.Next(4) == 0);
        // An instance may be reused after its removal, but not while one of the lists still holds
        // it.
        Assert.DoesNotContain(character, (ActorInstance[])[.. characters, .. props]);
        characters.Add(character);
        Expect(character, look);
    }

    private void ChangeLook()
    {
        if (PickOrNull(characters) is not { } character)
            return;
        ActorResDataBase look = RandomLook();
        // Half of the time the current descriptor is edited and passed in again, so a change must
        // be noticed although the object is the same.
        if (looks[character] is ActorResData current && random.Next(2) == 0)
        {
            current.ChangeData(EActorElementType.Actor_Body, Pick(bodies), null, 1);
            look = current;
        }

        character.ChangeAllElement(look);
        Expect(character, look);
    }

    private void Attach()
    {
        // A prop is added whenever there are fewer than 20, so the list can't be empty when Pick
        // draws from it below.
        if (props.Count < MaxAlive)
            props.Add(random.Next(2) == 0 ? RequestItem(Pick(models)) : Request(RandomLook()));
        // Of the indexes 0 to 5 the hero skeleton fills 0 and 4; the others try empty slots and
        // one past the array.
        PickOrNull(characters)?.AttachingSth(random.Next(6), Pick(props), Vector3.Zero, Vector3.Zero, autoRemoveActor: random.Next(2) == 0, "Grip");
    }

    private void Detach()
    {
        if (random.Next(2) == 0)
            PickOrNull(characters)?.UnAttachAll();
        else
            PickOrNull(characters)?.TempUnAttachAll();
    }

    private void ToggleFake() => PickOrNull(characters)?.ChangeUseFake(random.Next(2) == 0);

    private void Remove()
    {
        if (random.Next(3) == 0)
        {
            ActorManager.Instance.RemoveInstance(PickOrNull(props));
        }
        else if (PickOrNull(characters) is { } character && random.Next(5) == 0)
        {
            // Comes before the destruction, so a callback that the destruction itself sets off
            // already counts as late.
            Forget(character);
            EngineObject.DestroyNow(character.root);
        }
        else
        {
            ActorManager.Instance.RemoveInstance(PickOrNull(characters));
        }
    }

    private void UseEntity()
    {
        // The chance to create falls as the list grows: certain with none, one half with 10, and
        // zero with 20, which caps the entities at MaxAlive.
        if (random.Next(MaxAlive) >= entities.Count)
        {
            var expectation = new Expectation();
            entities.Add(SimpleEntity.Create(Pick(models), Vector3.Zero, LoadCallBack: _ => expectation.Call(), aSync: random.Next(2) == 0));
            // The owner is known only once Create has returned. A callback during a synchronous
            // load is still counted, as it goes to the same object.
            Track(expectation, entities[^1]);
            return;
        }

        SimpleEntity entity = Pick(entities);
        switch (random.Next(3))
        {
            case 0:
                Expectation change = Track(new Expectation(), entity);
                entity.ChangeModel(Pick(models), _ => change.Call());
                break;
            // An entity that isn't ready falls through to the default case and is destroyed, often
            // in the middle of its load.
            case 1 when entity.IsReady():
                entity.AttachingSth(Pick(models), Head, Vector3.Zero, Vector3.Zero);
                break;
            default:
                entities.Remove(entity);
                Forget(entity);
                SimpleEntity.Destroy(entity, isDestroy: random.Next(4) == 0);
                break;
        }
    }

    /// <summary>
    /// One look in three is a whole model with a priority of -1, 0 or 1; the rest are assembled
    /// from parts.
    /// </summary>
    private ActorResDataBase RandomLook() => random.Next(3) == 0
        ? new SimpleActorElementData(Pick(models)) { resPriority = random.Next(-1, 2) }
        : Look(Pick(bodies), Pick(["hair", "hat", null]), Pick(skeletons));

    private void Expect(CharacterInstance character, ActorResDataBase look)
    {
        looks[character] = look;
        // Success and failure get separate expectations, so each is checked by itself for a second
        // or a late call.
        character.AddLoadedCallBack(Track(new Expectation(), character).Call);
        character.AddLoadedFailCallBack(Track(new Expectation(), character).Call);
    }

    private Expectation Track(Expectation expectation, object owner)
    {
        expectation.Owner = owner;
        expectations.Add(expectation);
        return expectation;
    }

    private void Forget(object owner)
    {
        characters.RemoveAll(owner.Equals);
        props.RemoveAll(owner.Equals);
        // The mark is never taken back. If the instance is used again, its new callbacks get new
        // expectations, while the old ones must stay silent.
        foreach (Expectation expectation in expectations)
            expectation.IsOwnerRemoved |= expectation.Owner == owner;
    }

    private T Pick<T>(IReadOnlyList<T> items) => items[random.Next(items.Count)];

    private T? PickOrNull<T>(List<T> items) where T : class => items.Count == 0 ? null : Pick(items);

    private sealed class Expectation
    {
        public object? Owner { get; set; }

        public bool IsOwnerRemoved { get; set; }

        public int Calls { get; private set; }

        public bool CameAfterRemoval { get; private set; }

        public void Call()
        {
            Calls++;
            CameAfterRemoval |= IsOwnerRemoved;
        }
    }
}
