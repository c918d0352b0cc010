using System.Collections;
using Engine.Input;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

public sealed class SimpleEntityTests : IDisposable
{
    private readonly GameActors game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void What_is_set_while_loading_applies_to_the_model()
    {
        Transform parent = new SceneObject("parent").Transform;
        parent.Position = new Vector3(10, 0, 0);
        parent.Angles = new Vector3(0, 90, 0);
        Tower tower = SimpleEntity.Create<Tower>("Knight", Vector3.UnitZ, angle: 90, parent);
        AssertNear(Vector3.UnitX, tower.GetForward());
        tower.SetRotation(new Vector3(0, -90, 0));
        tower.SetScale(2);
        tower.IsVisible = false;
        Assert.Equal(-1, tower.AttachingSth(parent, Head, Vector3.Zero));
        game.Host.WaitUntil(tower.IsReady);

        Transform model = tower.GetTran()!;
        Assert.Equal(("-2", "knight", 1, new Vector3(2), false), (model.Name, tower.GetResName(), tower.Loads, model.LocalScale, model.SceneObject.Active));
        AssertNear(Vector3.UnitZ, model.Position);
        AssertNear(-Vector3.UnitX, model.Forward);
        tower.UseLocalCood = true;
        AssertNear(new Vector3(11, 0, 0), tower.GetWorldPosition());
        tower.LookAt(new Vector3(0, 5, 3), isHorizontalDirection: true);
        AssertNear(Vector3.UnitX, model.Forward);
        tower.IsVisible = true;
        Assert.True(tower.PlayAnimation("run") && tower.IsPlaying("run"));

        SimpleEntity.Destroy(tower);
        Assert.Null(SimpleEntity.GetEntityById(-2));
        Assert.IsType<SimpleEntity>(SimpleEntity.Create(null, Vector3.Zero));
        Assert.Same(tower, SimpleEntity.Create<Tower>(null, Vector3.Zero));
    }

    [Fact]
    public void A_model_change_keeps_the_old_model_until_the_new_one_arrives_or_if_it_fails()
    {
        SimpleEntity entity = game.SpawnEntity("knight", new Vector3(1, 2, 3), angle: 90);
        SceneObject knight = entity.GetSceneObj()!;
        List<string?> shown = [];
        entity.ChangeModel("sword", Record);
        entity.ChangeModel("knight", Record);
        entity.ChangeModel("missing", Record);
        game.Host.WaitUntil(() => shown.Count == 2);
        Assert.Equal("Load change model missing failed!", game.Errors[^1]);
        entity.ChangeModel("soldier", Record);
        Assert.True(knight.Active);
        game.Host.WaitUntil(() => shown.Count == 3);

        Assert.Equal(["knight", "knight", "soldier"], shown);
        Assert.Equal((false, new Vector3(1, 2, 3)), (knight.Active, entity.GetPosition()));
        AssertNear(Vector3.UnitX, entity.GetForward());
        Assert.Equal([0, 0, 0, 1], ((string[])["knight", "sword", "missing", "soldier"]).Select(SimpleModelResLoaderMgr.GetInstance().GetRef));

        void Record(SimpleEntity changed) => shown.Add(changed.GetResName());
    }

    [Fact]
    public void The_next_owner_of_an_entity_and_its_model_inherits_nothing()
    {
        SimpleEntity first = game.SpawnEntity("knight", new Vector3(4, 0, 0));
        Renderer[] renderers = first.GetRenderers()!;
        first.SetGPUInstanceLayer();
        first.SetFloat("_Dissolve", 0.5f);
        Assert.Equal([(LayerUtils.EntityLayer, false), (0, true), (LayerUtils.EntityLayer, false)], renderers.Select(Settings));
        first.GetBoneInfoFunc = _ => null;
        first.ChangeModel("sword", aSync: false);
        IEnumerator burn = first.SoldierBurnEffect("_Color");
        SimpleEntity.Destroy(first);

        SimpleEntity second = SimpleEntity.Create("knight", Vector3.One, useTrasInfo: true);
        game.Host.Step(frames: 3);
        Assert.Equal((first, "knight", Vector3.Zero), (second, second.GetResName(), second.GetPosition()));
        Assert.Equal(renderers, second.GetRenderers());
        Assert.All(renderers, renderer => Assert.Equal((0, true), Settings(renderer)));
        burn.MoveNext();
        Assert.Equal((0, 0), (BlockValue(second.GetSceneObj()!, "_Dissolve"), BlockValue(second.GetSceneObj()!, "_Color")));
        Assert.Equal("Head", second.GetBoneByIndex(Head)!.Name);

        static (int, bool) Settings(Renderer renderer) => (renderer.SceneObject.Layer, renderer.CastsShadows);
    }

    [Theory]
    [InlineData("knight")]
    [InlineData("soldier")]
    public void The_fallback_animation_starts_when_another_has_ended(string key)
    {
        SimpleEntity entity = game.SpawnEntity(key);
        entity.SetSafeAnimName("idle");
        entity.PlayAnimation("die");
        game.Host.Step(0.1f, frames: 9);
        Assert.True(entity.IsPlaying("die"));
        game.Host.Step(0.1f, frames: 6);
        Assert.True(entity.IsPlaying("idle"));
    }

    [Fact]
    public void Destroying_the_model_first_returns_the_effects_and_actors_on_it()
    {
        SimpleEntity entity = game.SpawnEntity("knight");
        SceneObject model = entity.GetSceneObj()!;
        var effect = new SceneObject("effect");
        Bridge_AOT.AddFxByEffectID4ActorFunc = (_, target, _, _, _) => target.AttachingSth(effect.Transform, Head, Vector3.Zero);
        Bridge_AOT.RemoveActorFxFunc = _ => effect.Transform.SetParent(null, keepWorld: false);
        Assert.Same(effect.Transform, entity.GetAttachDataByID(entity.AddEffect(7))!.mAttachTran);
        ActorInstance sword = entity.GetAttachDataByID(entity.AttachingSth("sword", Hand, Vector3.Zero, Vector3.Zero))!.mAttachActor!;
        game.Host.WaitUntil(sword.IsResReady);
        Assert.Equal("Hand", sword.tran.Parent!.Name);

        SimpleEntity.Destroy(entity, isDestroy: true);
        SimpleEntity.Destroy(entity, isDestroy: true);
        Assert.True(model == null && effect != null && sword != null);
        Assert.Empty(HeldKeys);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_color_sequence_rises_holds_and_falls_on_gathered_renderers_only()
    {
        SimpleEntity entity = game.SpawnEntity("sword");
        entity.MultDoorColorEffect("_Color").MoveNext();
        Assert.Equal(0, BlockValue(entity.GetSceneObj()!, "_Color"));

        var gem = new SceneObject("gem", entity.GetTran());
        gem.Add<DrawnMesh>();
        entity.GetRenderers();
        game.Host.Step(0.25f);
        Routine glow = UpdateHelper.instance.StartRoutine(entity.ChangeColorGradually("_Color", new Color(0.5f, 0, 0), duration: 2, holdTime: 1))!;
        List<float> reds = [];
        for (; glow.IsRunning; game.Host.Step(0.25f))
            reds.Add(BlockValue(entity.GetSceneObj()!, "_Color"));
        Assert.Equal([0.25f, 0.5f, 0.75f, 1, 1, 1, 1, 1, 0.75f, 0.5f, 0.25f, 0], reds);

        gem.Transform.SetParent(null, keepWorld: true);
        entity.ChangeMaterial_HDRColor("_Color", new Color(0.5f, 0, 0), intensity: 2);
        Assert.Equal((2, 0), (BlockValue(entity.GetSceneObj()!, "_Color"), BlockValue(gem, "_Color")));
    }

    [Fact]
    public void The_test_component_spawns_and_removes_two_rows()
    {
        SimpleEntityTest driver = new SceneObject("test").Add<SimpleEntityTest>();
        driver.startPos = driver.Transform;
        driver.endPos = driver.Transform;
        game.Host.Press(Key.A);
        game.Host.Step();
        Assert.Equal((14, -4.5f), (driver.mEntity.Count, driver.mEntity[0].GetPosition().X));
        game.Host.Press(Key.S);
        game.Host.Step();
        Assert.Null(SimpleEntity.GetEntityById(-2));
    }

    private sealed class Tower : SimpleEntity
    {
        public int Loads { get; private set; }

        public override void loadComplete() => Loads++;
    }
}
