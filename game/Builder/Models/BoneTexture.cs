using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Animation;
using Engine.Maths;

namespace Builder.Models;

/// <summary>A clip at a point in time.</summary>
internal readonly record struct BakedFrame(ModelClip Clip, float Seconds);

/// <summary>
/// The poses of one skin in all baked frames: per frame and joint two texels, the real and the dual part of a dual quaternion.
/// A rigid mesh counts as a skin whose only joint is its node.
/// </summary>
internal sealed class BoneTexture
{
    public const int Width = 1024;
    public const int MaxHeight = 4096;
    public const int TexelsPerBone = 2;

    private const float ScaleTolerance = 0.01f;

    private readonly ModelSkin skin;
    private readonly IReadOnlyList<BakedFrame> frames;

    public BoneTexture(ModelSkin skin, IReadOnlyList<BakedFrame> frames, int boneCount)
    {
        this.skin = skin;
        this.frames = frames;
        Scale = (skin.Joints[0].RestMatrix * skin.InverseBindMatrices[0]).Scale.Y;
        Height = (frames.Count * boneCount * TexelsPerBone + Width - 1) / Width;
        var texels = new Vector4[Width * Height];
        for (int frame = 0; frame < frames.Count; frame++)
        {
            for (int joint = 0; joint < skin.Joints.Length; joint++)
            {
                Matrix4 matrix = JointMatrix(frames[frame], joint) * skin.InverseBindMatrices[joint];
                LosesScale |= Vector3.Distance(matrix.Scale, Vector3.One) > ScaleTolerance;
                var pose = new DualQuaternion(matrix.Rotation) { translate = matrix.Position };
                int first = (frame * boneCount + joint) * TexelsPerBone;
                texels[first] = pose.real.AsVector4();
                texels[first + 1] = pose.dual.AsVector4();
            }
        }

        Half[] halves = Array.ConvertAll(MemoryMarshal.Cast<Vector4, float>(texels).ToArray(), number => (Half)number);
        Texels = MemoryMarshal.AsBytes<Half>(halves).ToArray();
    }

    public int Height { get; }

    /// <summary>In the format Rgba16Float.</summary>
    public byte[] Texels { get; }

    /// <summary>Dual quaternions can't scale, so the scale of the armature goes to the renderer's transform.</summary>
    public float Scale { get; }

    /// <summary>True when some joint is scaled differently from <see cref="Scale"/> in some frame.</summary>
    public bool LosesScale { get; }

    public static ModelSkin RigidSkin(ModelNode node) => new() { Joints = [node], InverseBindMatrices = [Matrix4.Identity], Root = node };

    /// <summary>The box, in the renderer's space, that holds a mesh in every frame.</summary>
    public Box BoundsOf(ModelMesh mesh)
    {
        IReadOnlyList<(int Joint, Box Bounds)> parts = mesh.JointBounds is [_, ..] bound ? bound : [(0, mesh.Bounds)];
        IEnumerable<Box> boxes = frames.SelectMany(frame => parts.Select(part => part.Bounds.Transformed(JointMatrix(frame, part.Joint))));
        return Box.Around([.. boxes.SelectMany(box => new[] { box.Min, box.Max })]);
    }

    private Matrix4 JointMatrix(BakedFrame frame, int joint) =>
        Matrix4.Place(Vector3.Zero, Quaternion.Identity, new(1 / Scale)) * frame.Clip.MatrixOf(skin.Joints[joint], frame.Seconds);
}
