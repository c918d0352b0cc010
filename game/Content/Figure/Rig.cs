using System.Numerics;

namespace Content.Figure;

/// <summary>The figure's joints in skin order. Each right joint directly follows its left one.</summary>
internal enum Joint
{
    Pelvis, Spine, Chest, Neck, Skull, Cape, CapeHem,
    LeftShoulder, RightShoulder, LeftArm, RightArm, LeftForearm, RightForearm, LeftHand, RightHand,
    LeftThigh, RightThigh, LeftShin, RightShin, LeftFoot, RightFoot, LeftToe, RightToe,
}

/// <summary>The rest pose, in glTF space: the figure faces +z, its left is +x, its arms hang down and no joint is rotated.</summary>
internal static class Rig
{
    private static readonly Dictionary<Joint, (Joint? Parent, Vector3 Position)> centreAndLeft = new()
    {
        [Joint.Pelvis] = (null, new(0, 0.82f, 0)),
        [Joint.Spine] = (Joint.Pelvis, new(0, 0.94f, 0)),
        [Joint.Chest] = (Joint.Spine, new(0, 1.10f, 0)),
        [Joint.Neck] = (Joint.Chest, new(0, 1.32f, 0)),
        [Joint.Skull] = (Joint.Neck, new(0, 1.40f, 0)),
        [Joint.Cape] = (Joint.Chest, new(0, 1.29f, -0.15f)),
        [Joint.CapeHem] = (Joint.Cape, new(0, 0.92f, -0.23f)),
        [Joint.LeftShoulder] = (Joint.Chest, new(0.10f, 1.26f, 0)),
        [Joint.LeftArm] = (Joint.LeftShoulder, new(0.27f, 1.24f, 0)),
        [Joint.LeftForearm] = (Joint.LeftArm, new(0.29f, 1.01f, 0)),
        [Joint.LeftHand] = (Joint.LeftForearm, new(0.30f, 0.80f, 0)),
        [Joint.LeftThigh] = (Joint.Pelvis, new(0.11f, 0.78f, 0)),
        [Joint.LeftShin] = (Joint.LeftThigh, new(0.11f, 0.44f, 0)),
        [Joint.LeftFoot] = (Joint.LeftShin, new(0.11f, 0.10f, 0)),
        [Joint.LeftToe] = (Joint.LeftFoot, new(0.11f, 0.03f, 0.10f)),
    };

    public static Joint[] Joints { get; } = Enum.GetValues<Joint>();

    /// <summary>The client looks the root bone up by this name.</summary>
    public static string NameOf(Joint joint) => joint == Joint.Pelvis ? "Bip001 Pelvis" : joint.ToString();

    public static Joint Opposite(Joint joint) => joint < Joint.LeftShoulder ? joint : centreAndLeft.ContainsKey(joint) ? joint + 1 : joint - 1;

    public static Joint? ParentOf(Joint joint) => centreAndLeft.TryGetValue(joint, out var entry) ? entry.Parent : Opposite(ParentOf(Opposite(joint))!.Value);

    /// <summary>In model space.</summary>
    public static Vector3 PositionOf(Joint joint) => centreAndLeft.TryGetValue(joint, out var entry) ? entry.Position : Mirror(PositionOf(Opposite(joint)));

    public static Vector3 Mirror(Vector3 point) => point with { X = -point.X };
}
