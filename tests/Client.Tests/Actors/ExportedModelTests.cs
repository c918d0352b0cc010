/*
 * Runs the hand-written model through the real package build and compares what each kind of
 * template puts on screen. Start replaces the small game's content with recipes for this model,
 * sets the light and drives the managers; the tests then request characters or instantiate
 * templates from it. Colors are checked at world positions, which AssertColor turns into pixels,
 * so the camera set up by FigurePackages is part of the expected values.
 */
using Engine.Application;
using Engine.Rendering;
using Engine.Scene;
using Footsteps;
using QUON.Common;

namespace Client.Tests.Actors;

/// <summary>Every kind of template, made from <see cref="ExportedModel"/>.</summary>
public sealed class ExportedModelTests
{
    /// <summary>
    /// A fragment to splice into a recipe, without braces or a trailing comma. "Head" on the right
    /// must find the bone, although a mesh node has the same name.
    /// </summary>
    private const string Points = """ "attachPoints": { "Head": "Head", "RightHand": "rig:Hand" }""";

    /// <summary>
    /// Both ways of storing the vertices must lead to the same picture.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whole_baked_and_assembled_models_show_the_same_materials_in_the_same_places(bool meshInMetres)
    {
        using FigurePackages game = Start(meshInMetres);
        var parts = new ActorResData { ActorBone = "doll", AnimContr = "doll" };
        parts.AddData(EActorElementType.Actor_Body, "body", colors: null, scale: 1);
        parts.AddData(EActorElementType.Actor_Hair, "hat", colors: null, scale: 1);
        // The second use of the parts takes the pooled skeleton, whose root is named "doll" like the armature.
        foreach (ActorResDataBase look in (ActorResDataBase[])[new SimpleActorElementData("whole"), new SimpleActorElementData("baked"), parts, parts])
        {
            CharacterInstance character = GameActors.Request(look), hat = GameActors.Request(new SimpleActorElementData("hat"));
            game.Host.WaitUntil(() => character.loadSuccessed && hat.loadSuccessed);
            // The loose hat would otherwise be in the picture too.
            hat.root.Active = false;
            // Render advances no time, so the picture shows the clip's last pose: everything 0.5
            // higher, the head turned by 90°.
            Assert.True(character.PlayAnim("doll|bow", reStart: true, playLastFrame: true));
            Color32[] image = game.Render();
            // The hips quad is centred at y = 0.5 + 0.5 and reaches 0.4 either way. Its upper half
            // is red; the lower is green despite alpha 0, because that material is opaque.
            AssertColor(image, y: 1.2f, z: 0, 255, 0, 0);
            AssertColor(image, y: 0.8f, z: 0, 0, 255, 0);
            // Blue at half opacity over the black background gives 128.
            AssertColor(image, y: 1, z: -1, 0, 0, 128);
            // The turn brings the head's top to +z, so red is at z = 0.2, and the masked half at z
            // = -0.2 shows the background.
            AssertColor(image, y: 2, z: 0.2f, 255, 0, 0);
            AssertColor(image, y: 2, z: -0.2f, 0, 0, 0);
            // The hat sat 0.7 above the head and now lies 0.7 beside it. Linear 0.214 is about 128
            // in sRGB.
            AssertColor(image, y: 2.1f, z: 0.8f, 128, 128, 128);

            // Attachments keep their size and take their offset in metres, whatever the unit of the armature.
            hat.root.Active = true;
            character.AttachingSth((int)EStickBone.RightHand, hat, new Vector3(0, 0.5f, 0), Vector3.Zero, autoRemoveActor: true);
            // The hand is at (0, 1, -1) and its y axis points along the world's -z, so the offset
            // of 0.5 moves the hat to z = -1.5.
            GameActors.AssertNear(new(0, 1, -1.5f), hat.tran.Position);
            GameActors.AssertNear(new(0, 0.2f, 0.2f), hat.root.GetBelow<Renderer>()!.Bounds.Extents);
            ActorManager.Instance.RemoveInstance(character);
        }

        Assert.DoesNotContain(game.Host.Entries, entry => entry.Kind != LogKind.Info);
    }

    [Fact]
    public void Listed_components_go_on_the_root_with_their_fields()
    {
        using FigurePackages game = Start(meshInMetres: true);
        // This recipe lists no clips, yet the baked kind still brings its animation component.
        SceneObject model = game.Instantiate("walker");
        Assert.Equal(new Vector2(8, 4), model.Get<FootstepManager>()!.worldSize);
        Assert.NotNull(model.Get<AnimationInstancing>());
    }

    private static FigurePackages Start(bool meshInMetres)
    {
        // The model takes the place of figure.glb, so the recipes keep the source path that Recipe
        // writes.
        var game = new FigurePackages(ExportedModel.Make(meshInMetres), content =>
        {
            content.Add("Character_Anim/bow.clip", """{ "clip": "@figure.glb#doll|bow", "loops": false }""");
            content.Add("Character_Anim/doll.controller", """{ "states": [{ "name": "doll|bow", "clip": "@bow.clip" }] }""");
            content.AddModel("Character_Bone/doll", "skeleton", Points);
            content.AddModel("Character_Mesh/body", "part", """ "meshes": ["Head"]""");
            content.AddModel("Character_Mesh/hat", "part", """ "meshes": ["Hat"], "attachPoints": { "Head": "Head" }""");
            // With its own node as origin the hat sits at its holder's position, not 0.7 above a
            // head.
            content.AddModel("ModelTemplate/hat", "part", """ "meshes": ["Hat"], "origin": "Hat" """);
            content.AddModel("ModelTemplate/whole", "whole", Points + """, "controller": "@doll.controller" """);
            content.AddModel("ModelTemplate/baked", "baked", Points + """, "clips": [{ "name": "doll|bow", "loops": false }]""");
            content.AddModel("ModelTemplate/walker", "baked",
                """ "components": [{ "type": "Footsteps.FootstepManager", "fields": { "worldSize": [8, 4] } }]""");
        });
        // Together with the ambient light, surfaces show their own color.
        game.Camera.SceneObject.Get<Light>()!.Color = new(0.65f, 0.65f, 0.65f, 1);
        // FigurePackages doesn't drive the managers itself. This needs the running host, as it
        // adds an object to its scene.
        GameActors.EveryFrame(() => MgrBase.UpdateAll(Time.Delta));
        return game;
    }

    private static void AssertColor(Color32[] image, float y, float z, int r, int g, int b)
    {
        const int size = FigurePackages.ImageSize;
        // The picture covers y from -1 to 3 and z from -2 to 2 at 32 pixels per metre, with the
        // bottom row first: y = 2, z = 0.2 is row 96, column 70.
        Color32 pixel = image[(int)((y + 1) * size / 4) * size + (int)((z + 2) * size / 4)];
        Assert.True(Math.Abs(pixel.R - r) + Math.Abs(pixel.G - g) + Math.Abs(pixel.B - b) < 12, $"At y {y}, z {z}: {pixel.R}, {pixel.G}, {pixel.B}");
    }
}
