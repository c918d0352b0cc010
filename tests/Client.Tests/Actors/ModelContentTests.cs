using Builder;
using Client.Tests.Resources;
using Engine.Animation;
using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using SharpGLTF.Schema2;

namespace Client.Tests.Actors;

/// <summary>What the builder makes of a .glb, judged by rendered images.</summary>
public sealed class ModelContentTests
{
    [Fact]
    public void The_figure_has_over_twenty_weighted_bones_and_is_the_same_in_every_build()
    {
        ModelFile model = ModelFile.Read(FigurePackages.Model);
        Assert.InRange(model.Meshes.SelectMany(mesh => mesh.JointBounds).DistinctBy(bounds => bounds.Joint).Count(), 20, 256);
        Assert.Equal(FigurePackages.Model, FigurePackages.MakeModel());
    }

    [Theory]
    [InlineData(1)]
    [InlineData(0.8f)]
    public void A_baked_frame_equals_the_animators_pose(float armatureScale)
    {
        ModelRoot model = ModelRoot.ParseGLB(FigurePackages.Model);
        model.LogicalNodes[0].LocalMatrix = Matrix4x4.CreateScale(armatureScale) * Matrix4x4.CreateRotationY(1 - armatureScale);
        using var game = new FigurePackages(model.WriteGLB().ToArray());
        SceneObject whole = game.Instantiate("whole"), baked = game.Instantiate("baked");
        AnimationInstancing player = baked.Get<AnimationInstancing>()!;
        Transform bakedHand = player.BindBone(player.GetBoneNameByIdx((int)EStickBone.RightHand))!;
        Assert.Equal("Head", whole.GetAllBelow<Renderer>().First(renderer => renderer.Name == "Helmet").SceneObject.Tag);
        foreach (var (clip, time) in new[] { ("run", 0f), ("run", 0.25f), ("death", 0.5f), ("death", 1) })
        {
            Show(whole, baked);
            whole.Get<Animator>()!.Play(clip, time);
            Color32[] expected = game.Render();
            Vector3 hand = whole.Get<CharacterBoneInfo>()!.GetBone(EStickBone.RightHand)!.Position;
            Show(baked, whole);
            player.Play(clip, time + 0.001f);
            AssertAlike(expected, game.Render());
            Assert.InRange(Vector3.Distance(hand, bakedHand.Position), 0, 0.001f);
        }

        Assert.DoesNotContain(game.Host.Entries, entry => entry.Kind != LogKind.Info);
    }

    [Fact]
    public void A_character_assembled_from_parts_equals_the_whole_model()
    {
        using var game = new FigurePackages();
        SceneObject whole = game.Instantiate("whole");
        whole.Get<Animator>()!.Play("death", 0.5f);
        Color32[] expected = game.Render();
        whole.Active = false;

        var look = new ActorResData { ActorBone = "figure", AnimContr = "figure" };
        look.AddData(EActorElementType.Actor_Body, "knight", colors: null, scale: 1);
        look.AddData(EActorElementType.Actor_Hair, "helmet", colors: null, scale: 1);
        CharacterInstance character = GameActors.Request(look), sword = GameActors.Request(new SimpleActorElementData("sword"));
        character.AttachingSth((int)EStickBone.RightHand, sword, Vector3.Zero, Vector3.Zero);
        GameActors.EveryFrame(() => MgrBase.UpdateAll(Time.Delta));
        game.Host.WaitUntil(() => character.loadSuccessed && sword.loadSuccessed);
        character.GetAnimator()!.GetAnimator()!.Play("death", 0.5f);
        AssertAlike(expected, game.Render());
        Assert.DoesNotContain(game.Host.Entries, entry => entry.Kind != LogKind.Info);
    }

    [Theory]
    [InlineData("whole")]
    [InlineData("baked")]
    public void A_lying_character_at_the_edge_of_the_screen_is_whole(string key)
    {
        const int half = FigurePackages.ImageSize / 2;
        using var game = new FigurePackages();
        SceneObject model = game.Instantiate(key);
        model.Get<Animator>()?.Play("death", 1);
        model.Get<AnimationInstancing>()?.Play("death", 1);
        // It falls towards -z. Here the image's centre line runs through its hips, well clear of where it stood.
        game.Camera.Transform.Position = new(10, 1, -0.6f);
        Color32[] leftHalf = [.. game.Render().Where((_, i) => i % FigurePackages.ImageSize < half)];
        game.Camera.Transform.Position -= new Vector3(0, 0, game.Camera.HalfHeight);
        AssertAlike(leftHalf, [.. game.Render().Where((_, i) => i % FigurePackages.ImageSize >= half)]);
    }

    [Fact]
    public void A_baked_crowd_takes_one_draw_call_per_mesh_and_allocates_nothing()
    {
        using var game = new FigurePackages();
        SceneObject first = game.Instantiate("baked");
        for (int i = 0; i < 5; i++)
            EngineObject.Clone(first).Get<AnimationInstancing>()!.Play("run", i / 5f);
        Assert.Equal(0, Allocations.Of(() => game.Host.Step(1f / 30), times: 5, warmUp: 5));
        Assert.Equal(first.GetAllBelow<Renderer>().Length, game.Host.DrawCalls);
    }

    [Theory]
    [InlineData("a.model", "part", """ "meshes": ["Wings"]""", "has no mesh named \"Wings\"")]
    [InlineData("a.model", "skeleton", """ "attachPoints": { "Head": "Crown" }""", "has no node named \"Crown\"")]
    [InlineData("a.model", "baked", """ "clips": [{ "name": "fly" }]""", "has no clip named \"fly\"")]
    [InlineData("a.model", "baked", """ "frameRate": 100000""", "the bone texture is full")]
    [InlineData("a.model", "whole", """ "mesh": ["Head"]""", "is not a valid model description")]
    [InlineData("a.model", "whole", """ "source": "@gone.glb" """, "is not a .glb in the package")]
    [InlineData("a.glb", "", "", "can't be loaded")]
    [InlineData("a.wav", "", "", "can't be loaded")]
    [InlineData("a.ogg", "", "", "can't be loaded")]
    public void Content_that_the_engine_would_refuse_fails_the_build_with_one_sentence(string name, string kind, string more, string reason)
    {
        using var packages = new GamePackages();
        packages.Add("Main/Assets/Models/figure.glb", FigurePackages.Model).Add("Main/Assets/Things/" + name, FigurePackages.Recipe(kind, more));
        string message = Assert.Throws<ContentException>(() => packages.Build()).Message;
        Assert.StartsWith("Assets/Things/" + name, message);
        Assert.Contains(reason, message);
        Assert.DoesNotContain('\n', message);
    }

    private static void Show(SceneObject shown, SceneObject hidden)
    {
        shown.Active = true;
        hidden.Active = false;
    }

    /// <summary>Allows for pixels on edges: blending dual quaternions and blending matrices differ a little at the joints.</summary>
    private static void AssertAlike(Color32[] expected, Color32[] actual)
    {
        int covered = expected.Count(pixel => pixel.R + pixel.G + pixel.B > 0);
        int different = expected.Zip(actual, (a, b) => Math.Abs(a.R - b.R) + Math.Abs(a.G - b.G) + Math.Abs(a.B - b.B)).Count(distance => distance > 40);
        Assert.True(covered > 100 && different < covered * 0.05f, $"{different} of {covered} pixels differ.");
    }
}
