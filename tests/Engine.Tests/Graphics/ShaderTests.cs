using Engine.Application;
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Graphics;

public sealed class ShaderTests
{
    [Fact]
    public void A_property_resolves_from_block_material_global_then_default_and_is_converted()
    {
        using var host = new HeadlessHost(new() { Width = 2, Height = 2 }, drawing: true);
        Open(Filling("Values", "uniform float _A; uniform int _B; uniform vec4 _C;", "result = vec4(_A, _B / 2.0, _C.z, 1);",
            """, "properties": { "_A": 0.2, "_C": [0, 0, 0.4, 0] }"""));
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -0.5f);
        var drawn = new SceneObject("quad").Add<DrawnMesh>();
        drawn.Mesh = BuiltIn.Load<Mesh>("Quad");
        var material = drawn.SharedMaterial = new Material(Shader.Find("Values")!);
        Assert.Equal(new Color32(51, 0, 102), Shown());
        Assert.Equal(0.2f, material.GetFloat("_A"));

        Shader.SetGlobal(Shader.Property("_A"), 0.6f);
        Shader.SetGlobal(Shader.Property("_B"), 2f);
        Assert.Equal(new Color32(153, 255, 102), Shown());
        material.Set("_A", 1);
        Assert.Equal(new Color32(255, 255, 102), Shown());
        var block = new PropertyBlock();
        block.Set("_A", 0.4f);
        block.Set("_C", new Color(0, 0, 1));
        drawn.WriteBlock(block);
        block.Clear();
        Assert.Equal(new Color32(102, 255, 255), Shown());
        drawn.ReadBlock(block);
        Assert.Equal(0.4f, block.GetFloat("_A"));
        drawn.WriteBlock(null);
        Assert.Equal(new Color32(255, 255, 102), Shown());

        drawn.OwnMaterial!.Set("_A", 0f);
        Assert.Equal((0, 1f), (Shown().R, material.GetFloat("_A")));

        Color32 Shown()
        {
            host.Step();
            return host.Picture().Read()[0];
        }
    }

    [Fact]
    public void Uniform_values_do_not_leak_from_one_material_to_the_next()
    {
        using var host = new HeadlessHost(drawing: true);
        Open(Filling("Shared", "uniform vec4 _Tints[2]; uniform int _Step;", "result = vec4(_Tints[1].r, _Step / 2.0, 0, 1);"));
        Material first = new(Shader.Find("Shared")!), second = new(first), third = new(first);
        first.Set("_Tints", new Vector4[] { default, Vector4.One });
        first.Set("_Step", 1f);
        second.Set("_Step", 2);
        third.Set("_Step", 1f);
        Assert.Equal([new(255, 128, 0), Green, new(0, 128, 0)], new[] { first, second, third }.Select(Blitted));
    }

    [Fact]
    public void An_array_is_uploaded_when_the_shader_reads_only_its_first_element()
    {
        using var host = new HeadlessHost(drawing: true);
        Open(Filling("First", "uniform vec4 _Tints[8];", "result = _Tints[0];"));
        var material = new Material(Shader.Find("First")!);
        material.Set("_Tints", new Vector4[] { new(0, 1, 0, 1), Vector4.One });
        Assert.Equal(Green, Blitted(material));
    }

    [Fact]
    public void Keywords_choose_the_variant_globally_or_in_the_material()
    {
        using var host = new HeadlessHost(drawing: true);
        Open(Filling("Keys", "", """
            result = vec4(0, 0, 0, 1);
            #ifdef FIRST
            result.r = 1;
            #endif
            #ifdef SECOND
            result.g = 1;
            #endif

            """, """, "keywords": ["FIRST", "SECOND"]"""));
        var material = new Material(Shader.Find("Keys")!);
        Assert.Equal(Black, Blitted(material));
        material.SetKeyword("FIRST", on: true);
        Assert.Equal(Red, Blitted(material));
        Shader.SetKeyword("SECOND", on: true);
        Assert.Equal(new Color32(255, 255, 0), Blitted(material));
        material.SetKeyword("FIRST", on: false);
        Assert.Equal(Green, Blitted(material));
        Assert.False(material.HasKeyword("SECOND"));
    }

    [Fact]
    public void A_destroyed_texture_counts_as_missing()
    {
        using var host = new HeadlessHost(drawing: true);
        Open(Filling("Textured", "uniform sampler2D _Picture;", "result = texture(_Picture, vec2(0.5));", """, "properties": { "_Picture": "black" }"""));
        var material = new Material(Shader.Find("Textured")!);
        Texture global = OfColor(Green), own = OfColor(Blue);
        Shader.SetGlobal(Shader.Property("_Picture"), global);
        material.Set("_Picture", own);
        Assert.Equal(Blue, Blitted(material));
        EngineObject.DestroyNow(own);
        Assert.Equal(Green, Blitted(material));
        EngineObject.DestroyNow(global);
        Assert.Equal(Black, Blitted(material));
        Assert.Null(material.GetTexture("_Picture"));
    }

    [Fact]
    public void Damaged_shaders_are_reported_once_and_draw_nothing()
    {
        using var host = new HeadlessHost(drawing: true);
        var bundle = Open([.. Filling("Wrong", "", "result = wrong;"), ("broken.shader", "{ \"name\": "),
            ("alone.shader", """{ "name": "Alone", "passes": [ { "vertex": "missing.vert" } ] }""")]);
        Assert.Null(bundle.Load<Shader>("broken.shader"));
        Assert.Null(bundle.Load<Shader>("alone.shader"));
        Assert.Equal(2, host.Entries.Count);
        Shader wrong = Shader.Find("Wrong")!;
        Assert.False(wrong.IsSupported);
        Assert.Equal(default, Blitted(new Material(wrong)));
        Assert.Equal(default, Blitted(new Material(wrong)));
        LogEntry entry = host.Entries[^1];
        Assert.Equal((3, LogKind.Error), (host.Entries.Count, entry.Kind));
        Assert.Contains("\"Wrong\"", entry.Text);
        Assert.True(Shader.Find("UI/Default")!.IsSupported);
        Assert.Null(Shader.Find("Unknown"));
    }

    [Fact]
    public void Every_built_in_shader_compiles_for_each_program_kind_with_no_and_all_keywords()
    {
        using var host = new HeadlessHost(drawing: true);
        GlDevice device = Module<GraphicsState>.Current.Device!;
        Shader[] shaders = BuiltIn.LoadAll<Shader>("shaders");
        Assert.True(shaders.Length > 10);
        foreach (Shader shader in shaders)
        {
            foreach (ProgramKind kind in Enum.GetValues<ProgramKind>())
                Assert.All(shader.Passes, pass => Assert.True(
                    pass.Program(device, 0, kind) != null && pass.Program(device, ulong.MaxValue, kind) != null,
                    string.Join('\n', host.Entries.Select(entry => entry.Text))));
        }
    }

    [Fact]
    public void Content_files_become_textures_sprites_and_materials()
    {
        using var host = new HeadlessHost(drawing: true);
        var image = new Texture(4, 2);
        image.Write([Red, Red, Green, Green, Red, Red, Blue, Blue]);
        var bundle = Open(
            ("art/a.png", image.ToPng()),
            ("art/point.texture", """{ "image": "@a.png", "filter": "Point", "wrap": "Repeat", "mipmaps": true }"""),
            ("art/icons.sprites", """{ "texture": "@art/point.texture", "sprites": { "gem": [2, 1, 2, 1, 0, 1], "leaf": [2, 0, 2, 1] } }"""),
            ("art/plain.material", """
                { "shader": "UI/Default", "values": { "_MainTex": "@a.png", "_Color": [1, 0, 1] },
                  "keywords": ["ON"], "queue": 3005, "off": ["ShadowCaster"] }
                """),
            ("art/thing.template",
                """{ "components": [ { "type": "DrawnMesh", "fields": { "Mesh": "!Cube", "SharedMaterial": "@art/plain.material", "Order": 3 } } ] }"""),
            ("art/soon.shadervariants", """{ "variants": [{ "shader": "Stage/Lit", "keywords": ["_ALPHATEST_ON"] }] }"""),
            ("art/odd.material", """{ "shader": "Unknown" }"""),
            ("art/misspelt.material", """{ "shader": "Stage/Lit", "values": { "_Colour": [1, 0, 0, 1] } }"""));
        Texture texture = bundle.Load<Texture>("art/point.texture")!;
        Assert.Equal((Filter.Point, Wrap.Repeat, 4), (texture.Filter, texture.Wrap, texture.Width));
        SpriteSheet icons = bundle.Load<SpriteSheet>("icons.sprites")!;
        Sprite gem = icons.Find("gem")!;
        Assert.Equal((new Vector4(0.5f, 0.5f, 1, 1), new Vector2(0, 1)), (gem.Uv, gem.Pivot));
        Assert.Same(texture, gem.Texture);
        Assert.Equal(["gem", "leaf"], icons.All.Select(sprite => sprite.Name));
        Material material = bundle.Load<Material>("plain.material")!;
        Assert.Equal((3005, true, false, true), (material.Queue, material.HasKeyword("ON"), material.HasPass("ShadowCaster"), material.HasPass("PreZ")));
        Assert.Same(bundle.Load<Texture>("a.png"), material.MainTexture);
        Assert.Equal(new Vector4(1, 0, 1, 1), material.GetVector("_Color"));
        DrawnMesh thing = EngineObject.Clone(bundle.Load<SceneObject>("thing.template")!).Get<DrawnMesh>()!;
        Assert.Equal((material, 1, 3, BuiltIn.Load<Mesh>("Cube")), (thing.SharedMaterial, thing.SharedMaterials.Length, thing.Order, thing.Mesh));
        bundle.Load<ShaderWarmUp>("soon.shadervariants")!.WarmUp();
        Assert.Empty(host.Entries);
        Assert.Null(bundle.Load<Material>("odd.material"));
        Assert.Single(host.Entries);
        bundle.Load<Material>("misspelt.material");
        Assert.Equal("art/misspelt.material: The shader Stage/Lit has no property \"_Colour\".", host.Entries[1].Text);
    }

    private static Texture OfColor(Color32 color)
    {
        var texture = new Texture(1, 1);
        texture.Write([color]);
        return texture;
    }

    private static Color32 Blitted(Material material)
    {
        var target = new TargetTexture(1, 1);
        Drawing.Blit(Texture.White, target, material);
        return target.Read()[0];
    }
}
