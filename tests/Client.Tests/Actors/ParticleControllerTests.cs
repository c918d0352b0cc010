using Engine.Graphics;
using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;

namespace Client.Tests.Actors;

public sealed class ParticleControllerTests
{
    [Fact]
    public void An_effect_is_sorted_above_its_canvas_while_enabled()
    {
        using var game = new GameEffects();
        UIParticleController controller = Make("fire");
        Assert.True(controller.Play(rePlay: false));
        Renderer[] renderers = Wait(game, controller);
        Assert.Equal([301, 303], renderers.Select(renderer => renderer.Order));
        controller.Enabled = false;
        Assert.Equal([0, 2], renderers.Select(renderer => renderer.Order));
        controller.Enabled = true;
        controller.Enabled = false;
        controller.Enabled = true;
        Assert.Equal([301, 303], renderers.Select(renderer => renderer.Order));
        Assert.Equal(-9999, LeftEdge(renderers[0]));
        controller.SetScale(2, force: false);
        Assert.Equal(new Vector3(2), renderers[0].Transform.LocalScale);

        controller.Stop();
        Assert.Equal([0, 2], renderers.Select(renderer => renderer.Order));
        Assert.False(Make("").Play(rePlay: true));
    }

    [Fact]
    public void An_effect_stays_in_front_of_a_panel_that_is_reopened_while_it_loads()
    {
        using var game = new GameEffects();
        UIParticleController controller = Make("fire");
        controller.m_PlayMode = UIParticleController.EPlayMode.AutoPlay;
        SceneObject canvas = controller.Transform.Root.SceneObject;
        game.Step();
        canvas.Active = false;
        game.Step();
        canvas.Active = true;
        Wait(game, controller);
        game.Step(frames: 5);
        Assert.Equal([301, 303], controller.SceneObject.GetAllBelow<Renderer>().Select(renderer => renderer.Order));
    }

    [Fact]
    public void An_effect_is_clipped_to_its_mask()
    {
        using var game = new GameEffects();
        UIParticleController controller = Make("fire");
        Transform panel = controller.Transform.Parent!;
        panel.SceneObject.Add<UIParticleMask>();
        controller.m_FindMaskFromParent = true;
        controller.Play(rePlay: true);
        Renderer[] renderers = Wait(game, controller);
        float before = LeftEdge(renderers[1]);
        Assert.Equal(1080 / 2 - 200 / 2, before);
        panel.LocalPosition += new Vector3(30, 0, 0);
        game.Step();
        Assert.Equal(before + 30, LeftEdge(renderers[1]));

        var older = panel.SceneObject.Add<UIParticleAdapterResolution>();
        panel.SceneObject.Add<ClipRectangle>();
        game.Step();
        Assert.Equal(older.mask!.SceneObject, panel.SceneObject);
        Assert.Equal(before + 30, renderers[0].SharedMaterial!.GetFloat("_MinX"));
    }

    [Fact]
    public void Effects_of_covered_panels_are_hidden()
    {
        using var game = new GameEffects();
        var layers = new SceneObject("layers").Add<PanelLayerInfo>();
        layers.startDepth = [0, 100, 200, 400];
        Assert.Equal([1, 0, PanelLayerInfo.UNVALID_LAYER], new[] { 150, 99, -5 }.Select(PanelLayerInfo.GetLayerBySortingLayer));
        UIParticleController.CheckUIShowFunc = layer => layer != 2;
        UIParticleController controller = Make("fire");
        game.Step();
        controller.Play(rePlay: true);
        Renderer[] renderers = Wait(game, controller);
        Assert.Equal(2, controller.uiLayer);
        Assert.All(renderers, renderer => Assert.Equal(LayerUtils.HideLayer, renderer.SceneObject.Layer));
        UIParticleVisible visible = UIParticleVisible.GetInstance();
        visible.SetUIParticleShowFlag(2, LayerUtils.HideLayer);
        visible.SetUIParticleShowFlag(2, LayerUtils.UILayer);
        visible.DealUIParticle();
        Assert.All(renderers, renderer => Assert.Equal(LayerUtils.UILayer, renderer.SceneObject.Layer));
    }

    [Fact]
    public void An_effect_that_has_ended_returns_to_the_pool()
    {
        using var game = new GameEffects();
        UIParticleController controller = Make("");
        controller.SceneObject.Active = false;
        controller.m_EffectName = "spark";
        controller.m_PlayMode = UIParticleController.EPlayMode.AutoPlay;
        controller.m_IsLoop = false;
        controller.m_AutoPlayEndRemoveEffectName = true;
        controller.SceneObject.Active = true;
        Renderer[] renderers = Wait(game, controller);
        controller.Play(rePlay: true);
        game.Step(0.9f);
        Assert.Equal(1, controller.Transform.ChildCount);
        game.Step(0.2f);
        Assert.Equal((0, ""), (controller.Transform.ChildCount, controller.m_EffectName));
        Assert.False(controller.Play(rePlay: true));

        controller.Play("fire", rePlay: false);
        renderers = Wait(game, controller);
        // When its panel is deactivated, the effect can only be reparented to the pool a frame later.
        controller.Transform.Parent!.SceneObject.Active = false;
        game.Step(frames: 2);
        Assert.Equal(0, controller.Transform.ChildCount);
        Assert.True(renderers[0] != null && game.Host.Entries.All(entry => entry.Kind == Engine.Application.LogKind.Info));
    }

    [Fact]
    public void A_copied_row_has_one_effect_and_can_stop_it()
    {
        using var game = new GameEffects();
        UIParticleController controller = Make("fire");
        controller.m_PlayMode = UIParticleController.EPlayMode.AutoPlay;
        int renderers = Wait(game, controller).Length;
        UIParticleController copy = EngineObject.Clone(controller, controller.Transform.Parent);
        game.Step(frames: 5);
        Assert.Equal(renderers, copy.SceneObject.GetAllBelow<Renderer>().Length);
        copy.Stop();
        game.Step(frames: 5);
        Assert.Empty(copy.SceneObject.GetAllBelow<Renderer>());
    }

    [Fact]
    public void A_row_from_a_pool_shows_its_effect_to_each_owner()
    {
        using var game = new GameEffects();
        UIParticleController template = Make("fire");
        Transform panel = template.Transform.Parent!;
        SceneObjectPool pool = ObjectPoolManager.instance.CreatePool(template.SceneObject)!;
        for (int life = 0; life < 2; life++)
        {
            UIParticleController controller = pool.NextAvailableObject()!.Get<UIParticleController>()!;
            controller.Transform.SetParent(panel, keepWorld: false);
            controller.Play(rePlay: true);
            Assert.NotEmpty(Wait(game, controller));
            pool.ReturnObjectToPool(controller.SceneObject);
        }
    }

    private static Renderer[] Wait(GameEffects game, UIParticleController controller)
    {
        game.Host.WaitUntil(() => controller.SceneObject.GetBelow<ParticleEmitter>(inactive: true) != null);
        return controller.SceneObject.GetAllBelow<Renderer>(inactive: true);
    }

    private static float LeftEdge(Renderer renderer)
    {
        var block = new PropertyBlock();
        renderer.ReadBlock(block);
        return block.GetFloat("_ClipRect");
    }

    private static UIParticleController Make(string effect)
    {
        var canvas = new SceneObject("canvas").Add<Canvas>();
        canvas.Order = 300;
        var panel = new SceneObject("panel", canvas.Transform).Add<UiRectangle>();
        panel.SizeDifference = new(200, 100);
        var controller = new SceneObject("effect", panel.Transform).Add<UIParticleController>();
        controller.m_EffectName = effect;
        return controller;
    }
}
