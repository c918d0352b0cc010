/*
 * Packs a model and its recipes, starts a drawing host on the result and sets up a fixed side view
 * for checking pixels. The constructor does it all in order: model and bundle list, then the
 * content callback, then the build, then host and camera. Content therefore belongs in the
 * callback, which runs before the build. Afterwards tests use Instantiate for copies of templates
 * and Render for pictures.
 */
extern alias SmallGame;

using Client.Tests.Resources;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;
using SmallGame::Content.Figure;
using varn;

namespace Client.Tests.Actors;

/// <summary>The small game's figure, built into every kind of template, in front of a camera that looks at its side.</summary>
internal sealed class FigurePackages : IDisposable
{
    /// <summary>
    /// With the camera's half height of 2, this makes 32 pixels per metre.
    /// </summary>
    public const int ImageSize = 128;

    private const string Outfit = """ "meshes": ["Knight", "Head", "Helmet", "Sword"], "attachPoints": { "RightHand": "RightGrip" }""";

    private readonly GamePackages packages = new();

    /// <param name="addContent">Adds other templates in place of the figure's.</param>
    public FigurePackages(byte[]? model = null, Action<FigurePackages>? addContent = null)
    {
        // A model passed in gets the same path as the figure, the one that Recipe names as source.
        packages.Add("Main/Assets/Models/figure.glb", model ?? Model).Add("Main/bundles.json", """[{ "path": "", "builtIn": true }]""");
        (addContent ?? (static content => content.AddFigure()))(this);
        // A recipe that doesn't fit its model fails here, before any test looks at pixels.
        Assert.Empty(packages.Build().Warnings);
        Host = packages.Start(drawing: true);
        Host.Resize(ImageSize, ImageSize);
        Camera = new SceneObject("camera").Add<Camera>();
        Camera.Background = Color.Black;
        // The square view spans 4 metres each way around y = 1, z = 0, and without perspective the
        // distance in x doesn't change sizes.
        Camera.Orthographic = true;
        Camera.HalfHeight = 2;
        Camera.Transform.Position = new(10, 1, 0);
        Camera.Transform.Forward = -Vector3.UnitX;
        Camera.SceneObject.Add<Light>();
    }

    /// <summary>
    /// Made once and shared by all users of the default model; MakeModel gives a separate array.
    /// </summary>
    public static byte[] Model { get; } = MakeModel();

    public HeadlessHost Host { get; }

    public Camera Camera { get; }

    public static byte[] MakeModel() => FigureFile.Make();

    /// <summary>
    /// The comma before the last part is always written, so that part must hold at least one JSON
    /// member, without outer braces.
    /// </summary>
    public static string Recipe(string kind, string more) => $$"""{ "kind": "{{kind}}", "source": "@Assets/Models/figure.glb", {{more}} }""";

    public SceneObject Instantiate(string key)
    {
        AssetRequest request = AssetsManager.LoadAssetAsync(key, ResourceType.ModelTemplate)!;
        Host.WaitUntil(() => request.isDone);
        // The loaded asset is a shared template, so callers get a copy that they can change.
        return EngineObject.Clone(request.GetAsset<SceneObject>()!);
    }

    /// <summary>Draws a frame without advancing the time.</summary>
    public Color32[] Render()
    {
        Host.Step(0);
        return Host.Picture().Read();
    }

    public void Dispose()
    {
        // The host goes first, as it runs on the packages' output.
        Host.Dispose();
        packages.Dispose();
    }

    public void Add(string path, string text) => packages.Add("Main/Assets/BrennAssets/" + path, text);

    public void AddModel(string path, string kind, string more) => Add(path + ".model", Recipe(kind, more));

    private void AddFigure()
    {
        Add("Character_Anim/death.clip", """{ "clip": "@figure.glb#death", "loops": false }""");
        // "run" comes straight from the model, while "death" goes through the clip above, which
        // turns looping off.
        Add("Character_Anim/figure.controller",
            """{ "states": [{ "name": "run", "clip": "@figure.glb#run" }, { "name": "death", "clip": "@death.clip" }] }""");
        AddModel("Character_Bone/figure", "skeleton", """ "attachPoints": { "Head": "Skull", "RightHand": "RightGrip" }""");
        AddModel("Character_Mesh/knight", "part", """ "meshes": ["Knight", "Head"]""");
        AddModel("Character_Mesh/helmet", "part", """ "meshes": ["Helmet"], "attachPoints": { "Head": "Skull" }""");
        // The grip as origin lets the sword be held at that point instead of at the figure's feet.
        AddModel("ModelTemplate/sword", "part", """ "meshes": ["Sword"], "origin": "RightGrip" """);
        AddModel("ModelTemplate/whole", "whole", Outfit + """, "controller": "@figure.controller", "tags": { "Helmet": "Head" }""");
        AddModel("ModelTemplate/baked", "baked", Outfit + """, "clips": [{ "name": "run" }, { "name": "death", "loops": false }]""");
    }
}
