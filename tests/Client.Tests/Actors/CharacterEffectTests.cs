using Engine.Particles;
using Engine.Rendering;
using Engine.Scene;
using Engine.Ui;
using QUON.Common;
using static Client.Tests.Actors.GameActors;

namespace Client.Tests.Actors;

/// <summary>Effects on characters and in panels, which hide them, drop them and pass them on.</summary>
public sealed class CharacterEffectTests
{
    [Theory]
    [InlineData("loading")]
    [InlineData("hidden")]
    [InlineData("failed")]
    public void A_returned_effect_stays_with_its_next_owner(string formerOwner)
    {
        using var game = new GameActors();
        AddFlame();
        CharacterInstance next = game.Spawn(Look());
        next.root.Name = "next";
        CharacterInstance former = formerOwner == "loading" ? Request(Look()) : game.Spawn(Look());
        ParticleInstance effect = RentFlame();
        former.AttachingSth(effect.rootTran, Hand, Vector3.Zero);
        if (formerOwner == "hidden")
            former.TempUnAttachAll();
        else if (formerOwner == "failed")
            game.Change(former, Look(skeleton: "missing"));
        ParticleManager.Instance.AddCache(effect);

        effect = RentFlame();
        next.AttachingSth(effect.rootTran, Hand, Vector3.Zero);
        game.Change(former, Look("wide"));
        Assert.Equal("next", effect.root.GetAbove<CharacterInstance>()!.root.Name);
    }

    [Fact]
    public void The_next_character_has_neither_the_weapon_nor_the_effects_of_the_last_one()
    {
        using var game = new GameActors();
        AddFlame();
        CharacterInstance hero = game.Spawn(Look());
        SceneObject model = ModelOf(hero), sword = new("sword");
        hero.AttachingSth(sword.Transform, Hand, Vector3.Zero);
        ParticleInstance flame = RentFlame();
        hero.AttachingSth(flame.rootTran, Head, Vector3.Zero);
        flame.Play();
        ParticleManager.Instance.AddCache(flame, 1, unFollow: false);
        ActorManager.Instance.RemoveInstance(hero);

        CharacterInstance next = game.Spawn(Look());
        Assert.Same(model, ModelOf(next));
        Assert.Null(next.root.GetBelow<ParticleInstance>(inactive: true));
        Assert.False(sword.ActiveInTree);
        next.AttachingSth(sword.Transform, Hand, Vector3.Zero);
        Assert.True(sword.ActiveInTree);
        game.Host.Step(0.5f, frames: 4);
        Assert.Same(flame, RentFlame());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_effect_that_a_masked_panel_has_shown_is_visible_in_the_world()
    {
        using var game = new GameActors(drawing: true);
        Transform camera = new SceneObject("camera").Add<Camera>().Transform;
        AddFlame();
        int bright = CountBrightPixels();
        Assert.NotEqual(0, bright);

        var canvas = new SceneObject("canvas").Add<Canvas>();
        var panel = new SceneObject("panel", canvas.Transform).Add<UiRectangle>();
        panel.SizeDifference = new(100, 100);
        panel.SceneObject.Add<UIParticleMask>();
        var window = new SceneObject("window", panel.Transform).Add<UIParticleController>();
        window.m_FindMaskFromParent = true;
        game.Host.Step();
        window.Play("flame", rePlay: true);
        window.Stop();
        canvas.SceneObject.Active = false;
        Assert.InRange(CountBrightPixels(), bright / 2, bright * 2);
        Assert.InRange(CountBrightPixels(x: 20_000), bright / 2, bright * 2);

        int CountBrightPixels(float x = 0)
        {
            camera.Position = new(x, 0, -5);
            ParticleInstance flame = RentFlame();
            flame.SetPosition(new(x, 0, 0));
            flame.Play();
            game.Host.Step(0.1f, 10);
            int count = game.Host.Picture().Read().Count(pixel => pixel.R > 100);
            ParticleManager.Instance.AddCache(flame);
            game.Host.Step();
            return count;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_effect_that_repeats_goes_on_after_its_character_was_hidden(bool startsHidden)
    {
        using var game = new GameActors();
        AddFlame(loops: false);
        CharacterInstance hero = game.Spawn(Look());
        hero.ChangeUseFake(startsHidden);
        ParticleInstance flame = RentFlame();
        hero.AttachingSth(flame.rootTran, Hand, Vector3.Zero);
        flame.SetDuration(loop: true, 0);
        flame.Play();
        hero.ChangeUseFake(true);
        game.Host.Step(0.1f, 3);
        hero.ChangeUseFake(false);
        game.Host.Step(0.1f, 20);
        Assert.True(BurnsWithin(game, seconds: 1, flame));
    }

    private static bool BurnsWithin(GameActors game, float seconds, ParticleInstance flame)
    {
        const float frame = 0.1f;
        bool burns = false;
        for (float time = 0; time < seconds; time += frame)
        {
            game.Host.Step(frame);
            burns |= flame.root.GetBelow<ParticleEmitter>(inactive: true)!.IsLiving();
        }

        return burns;
    }
}
