using Engine.Scene;
using QUON.Common;
using varn;

namespace Client.Tests.Actors;

public sealed class ModelLoaderTests : IDisposable
{
    private readonly GameActors game = new();

    private static SimpleModelResLoaderMgr Loader => SimpleModelResLoaderMgr.GetInstance();

    public void Dispose() => game.Dispose();

    [Fact]
    public void New_instances_are_limited_per_frame_and_cached_ones_are_not()
    {
        List<SimpleEntity> entities = Spawn(120);
        Assert.Equal([0, 50, 100, 120], [ReadyCount(), StepAndCount(), StepAndCount(), StepAndCount()]);
        SimpleEntity.DestroyByList(entities);
        entities = Spawn(200);
        Assert.Equal(170, StepAndCount());
        Assert.True(entities[^1].IsReady() && !entities[0].IsReady());

        static List<SimpleEntity> Spawn(int count) => [.. Enumerable.Range(0, count).Select(_ => SimpleEntity.Create("sword", Vector3.Zero, aSync: false))];

        int ReadyCount() => entities.Count(entity => entity.IsReady());

        int StepAndCount()
        {
            game.Host.Step();
            return ReadyCount();
        }
    }

    [Fact]
    public void A_callback_that_requests_the_next_model_gets_one_in_each_frame()
    {
        int served = 0;
        Request();
        game.Host.Step(frames: 4);
        Assert.Equal(4, served);

        void Request() => Loader.GetModelInstance("sword", model =>
        {
            served++;
            Request();
            Loader.GetPool("sword")!.ReturnObjectToPool(model!);
        }, aSync: false);
    }

    [Fact]
    public void A_callback_waits_once_for_each_key()
    {
        List<string> calls = [];
        Action<Engine.Scene.SceneObject?> callback = model => calls.Add(model!.Name);
        Loader.GetModelInstance("sword", callback);
        Loader.GetModelInstance("sword", callback);
        Loader.GetModelInstance("knight", callback);
        game.Host.WaitUntil(() => calls.Count == 2);
        Loader.GetModelInstance("sword", callback);
        Loader.DestroyModelInstance("sword", null, callback);
        game.Host.Step(frames: 3);
        Assert.Equal(2, calls.Count);
        Loader.GetModelInstance("sword", callback);
        game.Host.Step(frames: 3);
        Assert.Equal(3, calls.Count);
    }

    [Fact]
    public void A_callback_that_throws_or_destroys_a_sibling_leaves_the_others_served()
    {
        SimpleEntity survivor = SimpleEntity.Create("sword", Vector3.Zero);
        SimpleEntity sibling = SimpleEntity.Create("sword", Vector3.Zero);
        SimpleEntity.Create("sword", Vector3.Zero, LoadCallBack: _ =>
        {
            SimpleEntity.Destroy(sibling);
            throw new InvalidOperationException("game code");
        });
        game.Host.WaitUntil(survivor.IsReady);
        Assert.Equal((null, 2), (sibling.GetSceneObj(), Loader.GetRef("sword")));
        Assert.Equal(["InvalidOperationException: game code"], game.Errors);
    }

    [Theory]
    [InlineData("missing", true)]
    [InlineData("broken", true)]
    [InlineData("broken", false)]
    [InlineData("paint", true)]
    public void Every_request_for_a_model_that_cannot_load_is_answered(string key, bool isAsync)
    {
        int answers = 0;
        for (int request = 1; request <= 2; request++)
        {
            SimpleEntity entity = SimpleEntity.Create(key, Vector3.Zero, LoadCallBack: _ => answers++, aSync: isAsync);
            game.Host.WaitUntil(() => answers == request);
            Assert.False(entity.IsReady());
        }
    }

    [Fact]
    public void An_unknown_model_is_looked_for_once_and_again_after_an_update_which_may_have_brought_it()
    {
        Assert.Single(Ask());
        ResourceCore.GetInstance().MainPackage.ForceUnloadAllAssets();
        Assert.Equal(2, Ask().Length);

        string[] Ask()
        {
            game.SpawnEntity("missing");
            game.SpawnEntity("missing");
            return game.Errors;
        }
    }

    [Fact]
    public void A_dropped_key_loses_its_pool_and_loads_again()
    {
        SimpleEntity entity = game.SpawnEntity("sword");
        Engine.Scene.SceneObject model = entity.GetSceneObj()!;
        Loader.ClearAllUseless();
        SimpleEntity.Destroy(entity);
        Assert.True(model != null);
        Loader.ClearAllUseless();
        Assert.True(model == null && Loader.GetPool("sword") is null);
        Assert.Equal(0, Loader.ReduceRef("sword"));
        Assert.Equal(["pool refer count error sword"], game.Errors);
        Assert.True(game.SpawnEntity("sword").IsReady());
    }

    [Fact]
    public void Update_actions_changed_during_the_walk_take_effect_in_the_next_frame()
    {
        UpdateHelper helper = UpdateHelper.instance;
        List<string> calls = [];
        helper.RegisterUpdateAction(First);
        helper.RegisterUpdateAction(First);
        helper.RegisterUpdateAction(Second);
        game.Host.Step(frames: 2);
        Assert.Equal(["first", "second", "added"], calls);

        void First()
        {
            calls.Add("first");
            helper.UnRegisterUpdateAction(First);
            helper.UnRegisterUpdateAction(Second);
            helper.RegisterUpdateAction(Added);
        }

        void Second() => calls.Add("second");

        void Added() => calls.Add("added");
    }

    [Fact]
    public void Unloading_a_model_leaves_those_on_screen_whole()
    {
        SimpleEntity guard = game.SpawnEntity("knight");
        SimpleModelResLoaderMgr.GetInstance().ClearUseless("knight");
        AssetsManager.RemoveUnusedAssets();
        game.Host.Step(0.1f, 150);
        Assert.All(guard.GetRenderers()!, renderer => Assert.True(EngineObject.IsAlive(renderer.SharedMaterial)));
    }
}
