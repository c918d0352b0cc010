using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using Engine.Tests.Graphics;

namespace Engine.Tests.Rendering;

public sealed class ShadowTests
{
    [Fact]
    public void Shadow_map_and_planar_shadow_passes_darken_the_ground()
    {
        using var host = new HeadlessHost(new() { Width = 160, Height = 120 }, drawing: true);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Transform.Position = new(0, 4, -5);
        camera.Transform.LookAt(Vector3.Zero);
        var sun = new SceneObject("sun").Add<Light>();
        sun.Transform.Forward = new(1, -1, 0);
        DrawnMesh ground = Lit("Quad", new(0, 0, 0)), cube = Lit("Cube", new(0, 1, 0));
        ground.Transform.Angles = new(90, 0, 0);
        ground.Transform.LocalScale = new(8, 8, 1);
        ground.SharedMaterial!.SetPass("PlannarShadow", on: false);

        host.Step();
        Color plain = At(new(1.2f, 0, 0));
        var eye = new SceneObject("shadow camera").Add<Camera>();
        eye.Enabled = false;
        eye.Orthographic = true;
        eye.HalfHeight = 4;
        eye.Aspect = 1;
        eye.Near = 0;
        eye.Far = 20;
        eye.Transform.Position = new(-7, 7, 0);
        eye.Transform.Forward = sun.Transform.Forward;
        Content.Open(("pipeline0.pipeline", """[ { "type": "Engine.Tests.Rendering.ShadowTests+ShadowFeature" } ]""")).Load<Pipeline>("pipeline0.pipeline");
        ShadowFeature.Eye = eye;
        host.Step();
        Assert.Empty(host.Entries);
        Assert.Equal(plain.R * 0.35f / (0.35f + 0.7071f), At(new(1.2f, 0, 0)).R, 1);
        Assert.Equal(plain, At(new(2.5f, 0, 0)));
        Assert.Equal(plain, At(new(-1.2f, 0, 0)));
        // What fades before the camera begins with the same shadows.
        Color shadowed = At(new(1.2f, 0, 0));
        ground.SharedMaterial.Shader = Shader.Find("Scene/GradualTransparent")!;
        host.Step(0);
        Assert.Equal(shadowed, At(new(1.2f, 0, 0)));

        ground.SharedMaterial.Shader = Shader.Find("Stage/Lit")!;
        cube.CastsShadows = false;
        host.Step();
        Assert.Equal(plain, At(new(1.2f, 0, 0)));

        ShadowFeature.Eye = null;
        Shader.SetGlobal(Shader.Property("_InstanceLightDirection"), new Vector4(-1, 1, 0, 0));
        Shader.SetGlobal(Shader.Property("_InstanceHorizontalPlane"), 0.01f);
        Shader.SetGlobal(Shader.Property("_InstanceShadowColor"), new Color(0, 0, 0, 0.5f));
        host.Step();
        Assert.Equal(plain.R / 2, At(new(1.2f, 0, 0)).R, 1);
        Assert.Equal(plain, At(new(2.5f, 0, 0)));

        // A baked model passes its height minus 5 mm as the plane.
        cube.SharedMaterial = new(Shader.Find("Stage/BakedSkin")!);
        cube.SharedMaterial.Set("_HorizontalPlane", -0.005f);
        host.Step();
        Assert.Equal(plain.R / 2, At(new(1.2f, 0, 0)).R, 1);

        Color At(Vector3 point)
        {
            Vector3 seen = (camera.Projection * camera.View).Point(point);
            return host.Picture().Sample(seen.X / 2 + 0.5f, seen.Y / 2 + 0.5f);
        }

        static DrawnMesh Lit(string mesh, Vector3 position)
        {
            var drawn = new SceneObject(mesh).Add<DrawnMesh>();
            drawn.Mesh = BuiltIn.Load<Mesh>(mesh);
            drawn.SharedMaterial = new Material(Shader.Find("Stage/Lit")!);
            drawn.Transform.Position = position;
            drawn.SharedMaterial.Set("_Color", new Color(0.8f, 0.8f, 0.7f));
            return drawn;
        }
    }

    public sealed class ShadowFeature : RenderFeature
    {
        public static Camera? Eye;

        protected override void Collect(PassList passes, FrameData frame)
        {
            if (Eye != null)
                passes.Add(new ShadowPass { Event = PassEvent.AfterShadows });
            else
                passes.Add(new FlatPass { Event = PassEvent.AfterOpaques });
        }
    }

    private sealed class FlatPass : RenderPass
    {
        protected override void Execute(RenderContext context, FrameData frame) =>
            context.Draw(frame.Culled, new("PlannarShadow", frame.OpaqueOrder), new() { QueueMax = 2500 });
    }

    private sealed class ShadowPass : RenderPass
    {
        private const int Size = 512;

        private static readonly int map = Shader.Property("_MainLightShadowmapTexture");

        protected override void Configure(CommandList commands, TextureInfo camera)
        {
            commands.RentTarget(map, new() { Width = Size, Height = Size, DepthBits = 16, Format = PixelFormat.ShadowDepth });
            SetTarget(Target.None, Target.Named(map));
            SetClear(ClearParts.Depth, Color.Black);
        }

        protected override void Execute(RenderContext context, FrameData frame)
        {
            Camera eye = ShadowFeature.Eye!;
            Assert.True(eye.TryGetCulling(out Culling culling));
            CommandList commands = CommandList.Rent("shadow");
            float texel = 2 / eye.Projection[0, 0] / Size;
            commands.SetShadowCaster(frame.Lights[frame.MainLight], new(-texel, -texel, 0, 0));
            commands.SetViewport(new(0, 0, Size, Size));
            commands.SetCamera(eye.View, eye.Projection);
            commands.Execute();
            commands.Clear();

            var settings = new DrawSettings("UniversalForward", frame.OpaqueOrder);
            settings.SetTag(0, "ShadowCaster");
            context.Draw(context.Cull(culling), settings, new() { QueueMax = 2500 });

            Matrix4 toMap = Matrix4.Place(new(0.5f), Quaternion.Identity, new(0.5f)) * eye.Projection * eye.View;
            commands.SetKeyword("_MAIN_LIGHT_SHADOWS", on: true);
            commands.SetGlobal(map, Target.Named(map));
            commands.SetGlobal(Shader.Property("_MainLightWorldToShadow"), [toMap, default, default, default, default]);
            commands.SetGlobal(Shader.Property("_MainLightShadowParams"), new Vector4(1, 0, 0.001f, -9));
            commands.Execute();
            commands.GiveBack();
        }
    }
}
