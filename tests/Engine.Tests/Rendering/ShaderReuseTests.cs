using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Rendering;

public sealed class ShaderReuseTests
{
    [Fact]
    public void Content_shaders_use_the_engines_files_once_and_do_not_replace_what_those_include()
    {
        using HeadlessHost host = Start();
        Open(("own.shader", """{ "name": "Own", "passes": [ { "tag": "UniversalForward", "vertex": "lit.vert", "fragment": "own.frag" } ] }"""),
            ("shadows.glsl", "\uFEFFconst float green = 1;"),
            ("own.frag", """
                #include "engine.glsl"
                #include "lighting.glsl"
                #include "shadows.glsl"
                #include "engine.glsl"
                in vec3 normal, world;
                out vec4 result;
                void main() { result = vec4(0, green, 0, 1) * vec4(Light(world, normal), 1); }
                """));
        new SceneObject("sun").Add<Light>();
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        quad.Mesh = BuiltIn.Load<Mesh>("Quad");
        quad.SharedMaterial = new(Shader.Find("Own")!);
        host.Step();
        Assert.Empty(host.Entries);
        Assert.Equal(Green, host.Picture().Sample(0.5f, 0.5f).To32());
    }

    [Fact]
    public void A_file_included_in_an_inactive_branch_is_still_included_later()
    {
        using HeadlessHost host = Start();
        Open(("own.shader", """{ "name": "Own", "passes": [ { "tag": "UniversalForward", "vertex": "overdraw.vert", "fragment": "own.frag" } ] }"""),
            ("own.frag", """
                #include "override.glsl"
                #include "engine.glsl"
                #include "own.frag"
                out vec4 result;
                void main() { result = vec4(0, step(0, ScreenUv().x), 0, 1); }
                """));
        var quad = new SceneObject("quad").Add<DrawnMesh>();
        quad.Mesh = BuiltIn.Load<Mesh>("Quad");
        quad.SharedMaterial = new(Shader.Find("Own")!);
        host.Step();
        Assert.Empty(host.Entries);
        Assert.Equal(Green, host.Picture().Sample(0.5f, 0.5f).To32());
    }

    [Theory]
    [InlineData("Stage/Outline", true)]
    [InlineData("Stage/Outline", false)]
    [InlineData("Stage/Overdraw", true)]
    [InlineData("Stage/Overdraw", false)]
    public void Override_materials_draw_baked_and_skinned_meshes_in_their_pose(string shader, bool isBaked)
    {
        using HeadlessHost host = Start();
        Mesh cube = EngineObject.Clone(BuiltIn.Load<Mesh>("Cube")!);
        cube.Skin = MeshSkin.Bind(cube.Positions, [.. cube.Positions.Select(_ => new BoneWeights(0, 0, 0, 0, Vector4.UnitX))], [Matrix4.Identity]);
        if (isBaked)
            AddBaked(cube);
        else
            AddSkinned(cube);
        Pipeline pipeline = Open(("pipeline0.pipeline", $$"""[ { "type": "{{typeof(OverrideFeature).FullName}}" } ]""")).Load<Pipeline>("pipeline0.pipeline")!;
        ((OverrideFeature)pipeline.Features[0]).Material = new(Shader.Find(shader)!);

        host.Step();
        Assert.Empty(host.Entries);
        Texture image = host.Picture();
        Assert.Equal((false, true), (image.Sample(0.5f, 0.5f).R > 0, image.Sample(0.5f + 2f / 6, 0.5f).R > 0));
    }

    /// <summary>A camera that shows x from -3 to 3.</summary>
    private static HeadlessHost Start()
    {
        var host = new HeadlessHost(new() { Width = 60, Height = 20 }, drawing: true);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Orthographic = true;
        camera.HalfHeight = 1;
        camera.Transform.Position = new(0, 0, -5);
        return host;
    }

    /// <summary>The second frame moves the one bone by 2 to the right.</summary>
    private static void AddBaked(Mesh mesh)
    {
        Half[] texels = [.. new float[] { 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 1, 1, 0, 0, 0 }.Select(number => (Half)number)];
        var poses = new Texture(2, 2, PixelFormat.Rgba16Float);
        poses.Replace(System.Runtime.InteropServices.MemoryMarshal.AsBytes<Half>(texels).ToArray());
        var drawn = new SceneObject("baked").Add<DrawnMesh>();
        drawn.Mesh = mesh;
        drawn.SharedMaterial = new(Shader.Find("Stage/BakedSkin")!);
        drawn.SharedMaterial.Set("_SkinningTex", poses);
        var block = new PropertyBlock();
        block.Set("_CurFramIndex", 2f);
        drawn.WriteBlock(block);
    }

    private static void AddSkinned(Mesh mesh)
    {
        var drawn = new SceneObject("skinned").Add<DrawnSkin>();
        drawn.Mesh = mesh;
        drawn.SharedMaterial = new(Shader.Find("Stage/Lit")!);
        drawn.Bones = [new SceneObject("bone").Transform];
        drawn.Bones[0]!.Position = new(2, 0, 0);
    }

    /// <summary>Replaces the camera's image by its renderers drawn with one material.</summary>
    public sealed class OverrideFeature : RenderFeature
    {
        public Material? Material;

        protected override void Collect(PassList passes, FrameData frame) => passes.Add(new Pass(Material));

        private sealed class Pass(Material? material) : RenderPass
        {
            protected override void Configure(CommandList commands, TextureInfo camera) => SetClear(ClearParts.Color | ClearParts.Depth, Color.Black);

            protected override void Execute(RenderContext context, FrameData frame) =>
                context.Draw(frame.Culled, new("UniversalForward", SortOrder.Opaque) { Override = material }, new());
        }
    }
}
