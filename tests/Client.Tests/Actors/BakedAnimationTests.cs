using Engine.Graphics;
using Engine.Hosting;
using Engine.Rendering;
using Engine.Scene;

namespace Client.Tests.Actors;

public sealed class BakedAnimationTests : IDisposable
{
    private readonly HeadlessHost host = new();
    private readonly AnimationInstancing player;
    private readonly DrawnMesh renderer;

    public BakedAnimationTests()
    {
        AnimationData data = DataObject.Create<AnimationData>();
        data.boneCount = 20;
        data.exportBoneName = ["Hand"];
        data.animaTexture = [new Texture(64, 32)];
        data.clips = [Clip("run", 1000, isLoop: true, "hand", "foot"), Clip("die", 4000, isLoop: false, "foot")];
        var model = new SceneObject("model") { Active = false };
        model.Transform.Position = new(0, 2, 0);
        renderer = new SceneObject("mesh", model.Transform).Add<DrawnMesh>();
        renderer.SharedMaterial = new(Shader.Find("Stage/BakedSkin")!);
        player = model.Add<AnimationInstancing>();
        player.data = data;
        player.playDefaultAnim = true;
        player._curclipName = "run";
        model.Active = true;
    }

    public void Dispose() => host.Dispose();

    [Theory]
    [InlineData("run", 0.11f, 3, 1120, true)]
    [InlineData("run", 1.5f, 15, 1600, true)]
    [InlineData("run", 2.5f, 15, 1600, true)]
    [InlineData("die", 2.5f, 29, 5160, false)]
    [InlineData("die", -0.5f, -15, 4000, true)]
    [InlineData("run", float.PositiveInfinity, int.MinValue, 1000, true)]
    [InlineData("unknown", 0.5f, 0, 1000, false)]
    public void The_time_selects_the_frame_and_its_first_texel(string clip, float seconds, int frame, float texel, bool isPlaying)
    {
        player.BindBone("hand");
        player.Play(clip);
        player.speed = seconds;
        host.Step(1);
        Assert.Equal((frame, texel, isPlaying), (player.CurFrameIndex, BlockValue("_CurFramIndex"), player.IsPlayingEx()));
        Assert.Empty(host.Entries);
    }

    [Fact]
    public void Another_clip_is_shown_at_once_and_the_same_one_on_the_next_frame()
    {
        player.SetDissolveValue(0.25f);
        player.CrossFade("die", 5, 0.5f);
        Assert.Equal((4600, 1.995f, 0.25f), (BlockValue("_CurFramIndex"), BlockValue("_HorizontalPlane"), BlockValue("_Dissolve")));
        player.Play("die");
        Assert.Equal(15, player.CurFrameIndex);
        host.Step(1.5f);
        Assert.Equal((false, true), (player.IsPlaying(1), player.IsPlaying(2)));

        player.Play("run");
        player.UpdateAnimation(300_000);
        host.Step(0.005f, 21);
        Assert.Equal(3, player.CurFrameIndex);

        player.EcsAwake();
        Assert.Equal(32, renderer.SharedMaterial!.GetFloat("_SkinningTexH"));
        Assert.Equal(new Vector4(64, 32, 1f / 64, 1f / 32), renderer.SharedMaterial.GetVector("_SkinningTexSize"));
    }

    [Fact]
    public void Bound_bones_follow_the_clip_while_they_are_counted()
    {
        host.Step(0.1f);
        Transform hand = player.BindBone(player.GetBoneNameByIdx(0))!, foot = player.BindBone("foot")!;
        Assert.Equal((3, null, null), (hand.LocalPosition.X, player.GetBoneNameByIdx(1), player.BindBone("")));
        Assert.Same(hand, player.BindBone("Hand"));
        player.UnBindBone("Hand");
        host.Step(0.1f);
        Assert.Equal(6, hand.LocalPosition.X);

        // The walk stops at the hand, which this clip lacks.
        player.Play("die", 0.5f);
        Assert.Equal(6, foot.LocalPosition.X);
        player.UnBindBone("Hand");
        player.UnBindBone("Hand");
        player.Play("run", 0.5f);
        Assert.Equal((6, 15), (hand.LocalPosition.X, foot.LocalPosition.X));
        Assert.Equal(15, player.BindBone("Hand")!.LocalPosition.X);
    }

    [Fact]
    public void Dual_quaternions_compose_and_invert_like_matrices()
    {
        Quaternion rotation = Rotations.FromEuler(new(20, 90, -40));
        Vector3 position = new(1, 2, 3), point = new(-4, 5, 6);
        Matrix4 matrix = Matrix4.Place(position, rotation, Vector3.One);
        Transform child = renderer.Transform;
        child.LocalPosition = position;
        child.LocalRotation = rotation;
        player.Transform.Rotation = rotation;
        foreach (DualQuaternion dq in new[] { new(rotation, position), QuaternionExtension.DualQuaternionFromMatrix4x4(matrix) })
        {
            AssertNear(matrix.Point(point), dq * point);
            AssertNear(matrix.Point(point), dq.ToMatrix().Point(point));
            AssertNear(point, dq.inverse * (dq * point));
            AssertNear((matrix * matrix).Point(point), dq * dq * point);
        }

        AssertNear(child.ToLocal(point), child.GetWorldToLocalDQ() * point);
        Assert.Equal("real : (0.00000, 0.00000, 0.00000, 1.00000), dual : (0.00000, 0.00000, 0.00000, 0.50000)", DualQuaternion.identity.ToString());

        static void AssertNear(Vector3 expected, Vector3 actual) => Assert.InRange(Vector3.Distance(expected, actual), 0, 0.001f);
    }

    /// <summary>One second at 30 frames per second, in which each bone's x is the frame's number.</summary>
    private static TextureAnimationClip Clip(string name, int start, bool isLoop, params string[] bones)
    {
        Matrix4[] frames = [.. Enumerable.Range(0, 30).Select(frame => Matrix4.Place(new(frame, 0, 0), Quaternion.Identity, Vector3.One))];
        var clip = new TextureAnimationClip { name = name, pixelStartIndex = start, frameCount = 30, frameRate = 30, isLoop = isLoop };
        clip.bones = [.. bones.Select(bone => new TextureAnimationClip.Bone { boneName = bone, frames = frames })];
        return clip;
    }

    private float BlockValue(string name)
    {
        var block = new PropertyBlock();
        renderer.ReadBlock(block);
        return block.GetFloat(name);
    }
}
