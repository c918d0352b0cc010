/*
 * Draws small scenes with a headless host and reads single pixels back to see what was drawn.
 * Meshes reach the picture in two ways: queued through Drawing for the next step, or held by a
 * DrawnMesh in the scene. The camera must exist before the step, and a change shows only after
 * another step. Pixel colours, draw calls, allocations and log entries together tell whether
 * buffers and instance lists are refreshed when they should be and reused otherwise.
 */
using Engine.Assets;
using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;
using static Engine.Tests.Graphics.Content;

namespace Engine.Tests.Graphics;

public sealed class DrawingTests
{
    [Fact]
    public void An_icon_is_drawn_upright_into_its_rectangle_only()
    {
        using var host = new HeadlessHost(drawing: true);
        var image = new Texture(2, 2);
        image.Write([Red, Green, Blue, Black]);
        Texture icon = Texture.Decode(image.ToPng())!;
        var target = new TargetTexture(4, 4);
        // The white ground shows whether the icon strays outside its rectangle.
        Drawing.Blit(Texture.White, target);
        var material = new Material(Shader.Find("RenderTexture/IconRender")!);
        material.Set("_DrawRect", new Vector4(0, 0, 0.5f, 0.5f));
        Drawing.Blit(icon, target, material);
        Assert.Equal([Red, Green, White, White, Blue, Black, White, White, White, White, White, White, White, White, White, White], target.Read());
    }

    [Fact]
    public void Queued_meshes_last_one_frame_and_instances_share_one_draw_call()
    {
        // The camera sees 1 unit in height and so 4 in width, at 10 pixels a unit. A unit quad at
        // x = -1.5 fills columns 0 to 9, and one at 1.5 fills columns 30 to 39.
        using var host = new HeadlessHost(new() { Width = 40, Height = 10 }, drawing: true);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Orthographic = true;
        camera.HalfHeight = 0.5f;
        camera.Transform.Position = new(0, 0, -5);
        Mesh quad = BuiltIn.Load<Mesh>("Quad")!;
        var material = new Material(Shader.Find("UI/Default")!);
        List<Matrix4> positions = [At(-1.5f), At(0.5f)];
        Drawing.DrawMesh(quad, At(-0.5f), material);
        // The camera does not show this layer, so the last column stays black and no draw call is
        // counted.
        Drawing.DrawMesh(quad, At(1.5f), material, Layers.Number("UIHide"));
        Drawing.DrawInstanced(quad, material, positions, 0, version: 1);
        host.Step();
        Assert.Equal([White, White, White, Black], Shown());
        // One call for the single mesh and one for both instances.
        Assert.Equal(2, host.DrawCalls);

        // The list changes but its version does not, so the old places are still drawn. Only the
        // new version number below makes the change visible; callers must raise it whenever they
        // edit the list.
        positions[1] = At(1.5f);
        Drawing.DrawInstanced(quad, material, positions, 0, version: 1);
        host.Step();
        Assert.Equal([White, Black, White, Black], Shown());
        Drawing.DrawInstanced(quad, material, positions, 0, version: 2);
        host.Step();
        Assert.Equal([White, Black, Black, White], Shown());
        // Nothing was queued since the last step, so the picture is empty.
        host.Step();
        Assert.Equal([Black, Black, Black, Black], Shown());

        static Matrix4 At(float x) => Matrix4.Place(new(x, 0, 0), Quaternion.Identity, Vector3.One);

        Color32[] Shown()
        {
            Color32[] pixels = host.Picture().Read();
            // Index 205 is row 5, column 5; the others lie 10 columns apart, in the middle of each
            // quad's place.
            return [pixels[205], pixels[215], pixels[225], pixels[235]];
        }
    }

    [Fact]
    public void One_list_can_mix_mirrored_instances_with_others_and_change_within_a_frame()
    {
        using var host = new HeadlessHost(new() { Width = 40, Height = 10 }, drawing: true);
        var camera = new SceneObject("camera").Add<Camera>();
        camera.Orthographic = true;
        camera.HalfHeight = 0.5f;
        camera.Transform.Position = new(0, 0, -5);
        Mesh quad = BuiltIn.Load<Mesh>("Quad")!;
        var material = new Material(Shader.Find("Stage/Lit")!);
        // Far brighter than white, so that a lit quad ends up as pure white.
        material.Set("_Color", new Color(9, 9, 9));
        // A scale of -1 turns the winding of the triangles round, so a mirrored quad would vanish
        // under back-face culling if it were drawn with the facing of the others.
        List<Matrix4> places = [At(-1.5f, -1), At(-0.5f, 1)];
        Drawing.DrawInstanced(quad, material, places, layer: 0, version: 1);
        // The list is edited before the frame is rendered. The first two quads appear only if the
        // first call already took their matrices.
        places[0] = At(0.5f, -1);
        places.RemoveAt(1);
        Drawing.DrawInstanced(quad, material, places, layer: 0, version: 2);
        host.Step();
        Color32[] pixels = host.Picture().Read();
        Assert.Equal([White, White, White, Black], new[] { 205, 215, 225, 235 }.Select(i => pixels[i]));

        static Matrix4 At(float x, float scale) => Matrix4.Place(new(x, 0, 0), Quaternion.Identity, new(scale, 1, 1));
    }

    [Fact]
    public void A_mesh_that_changes_in_every_frame_reuses_its_buffers()
    {
        const int vertices = 3000;
        using var host = new HeadlessHost(new() { Width = 4, Height = 4 }, drawing: true);
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -1);
        var drawn = new SceneObject("o").Add<DrawnMesh>();
        var mesh = new Mesh { Positions = new Vector3[vertices], Triangles = [0, 1, 2] };
        (drawn.Mesh, drawn.SharedMaterial) = (mesh, new Material(Shader.Find("UI/Default")!));
        // Both arrays are made before the measurement. The first holds one large triangle, the
        // second only zeros and so draws nothing.
        Vector3[][] shapes = [new Vector3[vertices], new Vector3[vertices]];
        (shapes[0][0], shapes[0][1], shapes[0][2]) = (new(-9, -9, 0), new(-9, 9, 0), new(30, 0, 0));
        int frame = 0;
        // One copy of the positions takes 3000 * 12 = 36,000 bytes, so the limit of 12,000 leaves
        // no room for a new array.
        Assert.InRange(Allocations.Of(Change, times: 10, warmUp: 10), 0, vertices * 4);
        // The 20 calls so far ended on index 19, an odd one, so the empty shape is shown. The next
        // call brings back the triangle.
        Assert.Equal(Black, host.Picture().Read()[0]);
        Change();
        Assert.Equal(White, host.Picture().Read()[0]);
        mesh.Colors = [Red, Red, Red];
        host.Step();
        Assert.Equal(Red, host.Picture().Read()[0]);

        void Change()
        {
            mesh.Positions = shapes[frame++ % 2];
            host.Step();
        }
    }

    [Fact]
    public void A_mesh_accepts_its_arrays_in_any_order_and_logs_invalid_indices_once()
    {
        using var host = new HeadlessHost(new() { Width = 4, Height = 4 }, drawing: true);
        new SceneObject("camera").Add<Camera>().Transform.Position = new(0, 0, -0.5f);
        // The indices point at vertices that do not exist yet. Two frames in this state must give
        // one log entry, not two.
        var mesh = new Mesh { Triangles = [0, 1, 2, 0, 2, 3] };
        var drawn = new SceneObject("o").Add<DrawnMesh>();
        (drawn.Mesh, drawn.SharedMaterial) = (mesh, new Material(Shader.Find("UI/Default")!));
        host.Step(frames: 2);
        Assert.Single(host.Entries);
        mesh.Colors = [Red, Red, Red, Red];
        mesh.Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)];
        host.Step();
        // The corners reach from -1 to 1, so the bounds follow the late positions with half sizes
        // of 1, 1 and 0.
        Assert.Equal((Red, new Vector3(1, 1, 0)), (host.Picture().Read()[0], drawn.Bounds.Extents));
        Assert.Single(host.Entries);
    }
}
