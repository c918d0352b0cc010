/*
 * Checks how characters are assembled from skeletons and parts, and how the resource classes hold,
 * pool and unload what they load. Most tests ask for a look with Request or Spawn, let the shared
 * GameActors run the loads, and then inspect the scene, HeldKeys and the logged errors. Request
 * leaves room to act on a character before it is finished, and game.Built completes it; Spawn
 * hands back one that can be inspected at once. The assets come from ActorContent, whose names,
 * bones and counts the expected values repeat.
 */
using Engine.Animation;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using QUON.Resource;
using varn;
using static Client.Tests.Actors.GameActors;
using static QUON.Common.EActorElementType;

namespace Client.Tests.Actors;

public sealed class AssemblyTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case and disposes it afterwards, so no test sees
    /// another's GameActors.
    /// </summary>
    private readonly GameActors game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Parts_are_bound_to_the_skeleton_and_hair_is_fitted_at_the_head()
    {
        CharacterInstance hero = Request(Look("slim", "hair"));
        // Layer and scales are set before the model exists, so they have to be applied when it
        // arrives. The two scales multiply: 2 * 1.5 gives the 3 expected below.
        hero.root.Layer = 5;
        hero.SetScale(2);
        hero.SetTempAddScale(1.5f);
        SceneObject model = ModelOf(game.Built(hero));

        Transform pelvis = model.Transform.Find(ActorContent.Pelvis)!;
        Transform head = hero.GetBoneByIndex(Head)!;
        DrawnSkin body = model.Transform.Find("body")!.SceneObject.Get<DrawnSkin>()!;
        // The part's hashes name pelvis, head and -1, and the last becomes null instead of failing
        // the build.
        Assert.Equal([pelvis, head, null], body.Bones);
        Assert.Equal((pelvis, 5, new Vector3(3)), (body.RootBone, body.SceneObject.Layer, model.Transform.LocalScale));
        Transform crown = head.Find("hair/Crown")!;
        // The crown has an offset and a 90 degree turn within the hair. Both pose checks hold only
        // if the hair was moved so that its crown, not its root, meets the head.
        AssertNear(head.Position, crown.Position);
        AssertNear(head.Forward, crown.Forward);
        Assert.Equal("_t_hero", model.Get<Animator>()!.Controller!.Name);
        // An index without a bone gives the character's own transform, or null if the caller
        // allows an empty result.
        Assert.Equal((hero.tran, null), (hero.GetBoneByIndex(20), hero.GetBoneByIndex((int)EStickBone.Chest, canEmpty: true)));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Irregular_templates_still_build()
    {
        CharacterInstance[] pair = [game.Spawn(Look("garbled", "hat", skeleton: "dressed")), game.Spawn(Look("garbled"))];

        Transform model = ModelOf(pair[0]).Transform;
        Assert.Same(model, PartOf(pair[0], Actor_Hair)!.Transform.Parent);
        Assert.Equal([model.Find(ActorContent.Pelvis), null, null], PartOf(pair[0], Actor_Body)!.Get<DrawnSkin>()!.Bones);
        // Two characters use the garbled part, yet one warning is expected in all.
        Assert.Single(game.Host.Entries, entry => entry.Kind == LogKind.Warning);
        // The skeleton's own "body" is hidden, and not in the part's pool.
        SceneObject own = model.Find("body")!.SceneObject;
        Assert.Equal((false, 0), (own.Active, ActorMeshRes.GetInstance().GetPool("garbled")!.cacheCount));
        // The next character on the skeleton brings no body.
        ActorManager.Instance.RemoveInstance(pair[0]);
        Assert.Same(model, ModelOf(game.Spawn(Look(body: null, skeleton: "dressed"))).Transform);
        // The pooled skeleton is used again, so the body hidden for the earlier part has to be
        // shown once more.
        Assert.True(own.Active);
    }

    [Fact]
    public void After_a_forced_unload_models_are_loaded_again_and_the_old_ones_are_not_reused()
    {
        CharacterInstance old = game.Spawn(Look("slim", "hair"));
        SimpleEntity oldKnight = game.SpawnEntity("knight");
        // Drops the assets while a character and an entity still use them, so both go back to
        // their owners as leftovers of unloaded assets.
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        AssertComplete();
        ActorManager.Instance.RemoveInstance(old);
        SimpleEntity.Destroy(oldKnight);
        // The second check comes after the old models were given back. Had they entered the pools,
        // they would be handed out here without their materials or meshes.
        AssertComplete();
        Assert.Empty(game.Errors);

        void AssertComplete()
        {
            SceneObject[] models = [ModelOf(game.Spawn(Look("slim", "hair"))), game.SpawnEntity("knight").GetSceneObj()!];
            // Slim and hair make two renderers; the knight has armor and shadow, as its inactive
            // cape isn't counted.
            Assert.Equal([2, 2], models.Select(model => model.GetAllBelow<Renderer>().Count(part => part.SharedMaterial != null)));
        }
    }

    [Theory]
    [InlineData("missing")]
    [InlineData("broken")]
    [InlineData("")]
    public void A_model_that_cannot_load_fails_once_and_holds_nothing(string key)
    {
        // The first look is repeated at the end, so a failure must neither be remembered as a
        // success nor leave a hold that changes the next try.
        foreach (ActorResDataBase look in (ActorResDataBase[])[Look(skeleton: key), new SimpleActorElementData(key), Look(skeleton: key)])
        {
            CharacterInstance character = Request(look);
            List<string> calls = [];
            character.AddLoadedCallBack(() => calls.Add("loaded"));
            character.AddLoadedFailCallBack(() => calls.Add("failed"));
            // This callback is added after the failure and runs at once, which is why "late" is
            // expected with no further frame.
            game.Built(character).AddLoadedFailCallBack(() => calls.Add("late"));
            Assert.Equal(["failed", "late"], calls);
            Assert.False(character.IsResReady() || character.PlayAnim("idle"));
            Assert.Empty(HeldKeys);
        }
    }

    [Fact]
    public void A_missing_part_leaves_its_slot_empty()
    {
        // Unlike a missing skeleton, a missing part doesn't fail the character, and the other
        // parts still appear.
        CharacterInstance hero = game.Spawn(Look("missing", "hair"));
        Assert.True(hero.loadSuccessed && PartOf(hero, Actor_Body) == null && PartOf(hero, Actor_Hair) != null);
    }

    [Fact]
    public void Changing_a_descriptor_in_place_changes_the_look_and_releases_the_old_part()
    {
        ActorResData look = Look("slim");
        CharacterInstance hero = game.Spawn(look);
        SceneObject slim = PartOf(hero, Actor_Body)!;
        // The descriptor is changed to "hat", then to "wide" before that load is done, and is
        // emptied right after the request. The character must end up with "wide", so the request
        // can't depend on the descriptor's later state.
        look.AddData(Actor_Body, "hat", null, 1);
        hero.ChangeAllElement(look);
        look.AddData(Actor_Body, "wide", null, 1);
        hero.ChangeAllElement(look);
        look.Clear();
        // The old part stays visible until its replacement is ready, so the character is never
        // seen without a body.
        Assert.True(slim.ActiveInTree);

        game.Built(hero);
        Assert.Equal("Wide", PartOf(hero, Actor_Body)!.Get<DrawnSkin>()!.Mesh!.Name);
        Assert.Equal(["wide"], ActorMeshRes.GetInstance().GetResTypes());
        // The released body went back to its pool: the same object comes out again, although
        // "slim" is no longer among the loaded types.
        Assert.Same(slim, ActorMeshRes.GetInstance().GetActorElement("slim", isClone: true));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Creating_again_while_loading_or_loaded_leaks_no_hold(bool dynamic)
    {
        CharacterInstance hero = Request(Look("slim"));
        hero.mActorAssemble!.m_IsUseDynamicAnim = dynamic;
        hero.ChangeUseFake(use_fake: false);
        SceneObject slim = PartOf(game.Built(hero), Actor_Body)!;
        hero.Create(Look("wide"));
        // A clean-up during the second load must spare the body that is still shown, so its hold
        // lasts until the new build takes over.
        ActorManager.Instance.ClearAllUseless();
        Assert.True(slim.ActiveInTree && HeldKeys.Contains("slim"));

        game.Built(hero);
        Assert.Equal(["hero", "wide", "hero"], HeldKeys);
        // Adds a clip under the same holder that the character uses, so removing the character has
        // to release this hold as well.
        ActorAnimRes.GetInstance().LoadRes("dance/c0", hero.mActorAssemble, EActorType.Character_Type, null, 0);
        ActorManager.Instance.RemoveInstance(hero);
        Assert.Empty(HeldKeys);
    }

    [Fact]
    public void Two_spellings_of_an_asset_and_one_key_for_two_kinds_do_not_collide()
    {
        // The second hero spells the same assets differently, and the third uses "hero" both as a
        // part and as the skeleton. All loads overlap, so a mix-up of keys would show.
        CharacterInstance[] heroes = [Request(Look("slim")), Request(Look("Slim.template", skeleton: "HERO")), Request(Look("hero"))];
        SimpleEntity entity = SimpleEntity.Create("Knight", Vector3.Zero);
        CharacterInstance knight = Request(new SimpleActorElementData("KNIGHT"));
        game.Host.WaitUntil(() => entity.IsReady() && knight.loadSuccessed && heroes.All(hero => hero.loadSuccessed));
        // A skin on the body and an Animator on the model show that the two "hero" assets weren't
        // exchanged.
        Assert.All(heroes, hero => Assert.True(PartOf(hero, Actor_Body)!.Get<DrawnSkin>() != null && ModelOf(hero).Get<Animator>() != null));
    }

    [Fact]
    public void A_key_is_unloaded_only_after_its_last_hold_and_a_clean_up()
    {
        ActorMeshRes meshes = ActorMeshRes.GetInstance();
        var holder = new ActorAssemble();
        AssetRequest? request = null;
        // With priority -1 the load is finished when the call returns: the element is fetched
        // below without running a frame.
        meshes.LoadRes("slim", holder, EActorType.Character_Type, loaded => request = loaded, priority: -1);
        // The same holder takes a second hold, so two calls of RemoveElement are needed before the
        // key is unused.
        meshes.LoadRes("slim", holder, EActorType.Character_Type, null, 0);
        var spare = (SceneObject)meshes.GetActorElement("slim", isClone: true)!;
        Assert.True(meshes.AddCach("slim", spare));

        meshes.RemoveElement("slim", holder);
        // One hold is left, so only the pooled spare is destroyed and the element can still be
        // cloned. A destroyed engine object compares equal to null, which the check below uses.
        meshes.ClearUseless("slim");
        var clone = (SceneObject)meshes.GetActorElement("slim", isClone: true)!;
        Assert.True(spare == null && clone != null);

        meshes.RemoveElement("slim", holder);
        // One removal more than there were holds; the key must still be listed as unused just
        // once.
        meshes.RemoveElement("slim", holder);
        Assert.Equal(["slim"], meshes.GetUselessList());
        ActorManager.Instance.ClearAllUseless();
        Assert.Equal((0, null), (request!.refCount, meshes.GetActorElement("slim", isClone: false)));
        // With the asset gone, the pool refuses the clone, and the clone ends up destroyed instead
        // of lingering in the scene.
        Assert.True(!meshes.AddCach("slim", clone) && clone == null);
        Assert.False(meshes.AddCach("", new SceneObject("stray")));
        Assert.Equal(["stray的element对象为空!!"], game.Errors);
    }

    [Fact]
    public void Materials_have_no_pool_and_clips_are_checked()
    {
        ActorMatRes materials = ActorMatRes.GetInstance();
        materials.LoadRes("skin", null, EActorType.Character_Type, null, priority: -1);
        Assert.IsType<Material>(materials.GetActorElement("skin", isClone: false));
        // Materials are shared, so asking for a clone gives null.
        Assert.Null(materials.GetActorElement("skin", isClone: true));

        ActorClipRes.GetInstance().LoadRes("dance/c0", null, EActorType.Character_Type, null, priority: -1);
        // The asset called "hero" beside the dance clips is a controller, so the load is answered
        // with the logged error.
        ActorClipRes.GetInstance().LoadRes("hero", null, EActorType.Character_Type, null, priority: -1);
        Assert.Equal(["clip instantiate is error!!!"], game.Errors);
    }

    [Fact]
    public void Builds_complete_by_priority_and_at_most_fifty_per_pass()
    {
        List<int> order = [];
        // 60 builds: indexes 1 and 2 come first with priority 5, then 3, then 0 and the rest in
        // order of creation. The first pass takes these four and 46 more, 4 to 49, and the next
        // pass the last ten.
        int[] priorities = [0, 5, 5, 3, .. new int[56]];
        foreach (var (index, priority) in priorities.Index())
            ActorAssembleMgr.Instance.GetIncRes(EAssembleType.Item, priority)!.Create(null, null, () => order.Add(index));
        game.Host.Step(0.06f);
        game.Host.Step(0.03f);
        Assert.Equal([1, 2, 3, 0, .. Enumerable.Range(4, 46)], order);
        game.Host.Step(0.03f);
        Assert.Equal(60, order.Count);
    }

    [Fact]
    public void Callbacks_that_throw_retry_or_remove_others_do_not_disturb_the_pass()
    {
        // Without any parts the look fails, and its priority of 9 puts it before the others in the
        // pass.
        ActorResData urgent = new() { resPriority = 9 };
        CharacterInstance retrying = Request(urgent);
        CharacterInstance[] others = [Request(new ActorResData()), Request(new ActorResData()), Request(new ActorResData())];
        List<string> calls = [];
        retrying.AddLoadedFailCallBack(Retry);
        others[0].AddLoadedFailCallBack(() => throw new InvalidOperationException("game code"));
        // Runs although the callback before it threw. It removes others[1] in the same pass, whose
        // "removed" must then not appear.
        others[0].AddLoadedFailCallBack(() => ActorManager.Instance.RemoveInstance(others[1]));
        others[1].AddLoadedFailCallBack(() => calls.Add("removed"));
        others[2].AddLoadedFailCallBack(() => calls.Add("last"));

        game.Host.Step(0.06f, frames: 2);
        // The retry from within a pass has to wait for the next one, hence "last" between the two.
        // Handled at once, it would repeat without end.
        Assert.Equal(["retry", "last", "retry"], calls);
        Assert.Equal(["InvalidOperationException: game code"], game.Errors);

        void Retry()
        {
            calls.Add("retry");
            retrying.ChangeAllElement(urgent);
            // A callback is used up by its call, so Retry has to add itself again.
            retrying.AddLoadedFailCallBack(Retry);
        }
    }

    [Fact]
    public void The_mipmap_bias_reaches_new_parts_and_is_taken_back()
    {
        var texture = new Texture(4, 4);
        // The texture goes into the shared material, so the character spawned next, after the bias
        // is set, uses it too. Spawning that one is what brings the bias to the texture.
        PartOf(game.Spawn(Look()), Actor_Body)!.Get<Renderer>()!.SharedMaterial!.MainTexture = texture;
        SimpleMipmapHelper.SetActorMipmapBias(-1);
        game.Spawn(Look());
        Assert.Equal(-1, texture.MipBias);
        SimpleMipmapHelper.ClearMipmapSetting();
        Assert.Equal((0, false), (texture.MipBias, SimpleMipmapHelper.IsFixActorMipmap));
    }
}
