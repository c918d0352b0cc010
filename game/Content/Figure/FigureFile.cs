/*
 * Builds a skeleton of nodes, hangs meshes on it and bakes each move into keyframes, all in the
 * model of one GlbWriter. AddSkeleton has to run first, because it fills the joints dictionary
 * from which grips, headgear and clips take their nodes. Bodies are skinned to the skeleton, while
 * headgear and weapons are rigid meshes that follow the node above them.
 */
using System.Numerics;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;

namespace Content.Figure;

/// <summary>Writes the small game's figure as one .glb, laid out as a modelling tool would export it: an armature, all meshes and all clips.</summary>
public sealed class FigureFile
{
    private const int KeysPerSecond = 30;

    private readonly GlbWriter file = new();
    private readonly Dictionary<Joint, Node> joints = [];

    public static byte[] Make() => new FigureFile().Write();

    private byte[] Write()
    {
        Node armature = file.Scene.CreateNode("Armature");
        Skin skin = AddSkeleton(armature);
        AddNode(armature, "Overhead", new(0, 2.15f, 0));
        AddNode(joints[Joint.LeftHand], "LeftGrip", new(0, -0.06f, 0));
        Node grip = AddNode(joints[Joint.RightHand], "RightGrip", new(0, -0.06f, 0));

        foreach (var (name, shape) in new[] { ("Head", Wardrobe.Head()), ("Knight", Wardrobe.Knight()), ("Mage", Wardrobe.Mage()) })
            file.AddMesh(file.Scene.CreateNode(name), shape, skin);
        // These shapes use the figure's coordinates, so the offset moves their node from the skull
        // back to the figure's origin.
        foreach (var (name, shape) in new[] { ("Hair", Wardrobe.Hair()), ("Helmet", Wardrobe.Helmet()), ("Hat", Wardrobe.Hat()) })
            file.AddMesh(AddNode(joints[Joint.Skull], name, -Rig.PositionOf(Joint.Skull)), shape);
        foreach (var (name, shape) in new[] { ("Sword", Wardrobe.Sword()), ("Staff", Wardrobe.Staff()) })
            file.AddMesh(AddNode(grip, name, Vector3.Zero, pitch: MathF.PI / 2), shape);
        foreach (Move move in Moves.All)
            AddClip(move);
        return file.ToBytes();
    }

    private static Node AddNode(Node parent, string name, Vector3 position, float pitch = 0)
    {
        Node node = parent.CreateNode(name);
        node.LocalTransform = new AffineTransform(Vector3.One, Quaternion.CreateFromAxisAngle(Vector3.UnitX, pitch), position);
        return node;
    }

    private Skin AddSkeleton(Node armature)
    {
        foreach (Joint joint in Rig.Joints)
        {
            // A parent must come before its children in Rig.Joints, or this lookup throws.
            Node parent = Rig.ParentOf(joint) is { } above ? joints[above] : armature;
            // Rig positions are relative to the figure, a node's to its parent; subtracting is
            // enough because no joint is rotated at rest.
            joints[joint] = AddNode(parent, Rig.NameOf(joint), Rig.PositionOf(joint) - parent.WorldMatrix.Translation);
        }

        Skin skin = file.Root.CreateSkin("Figure");
        // A joint's place in this list is the index that vertices refer to. GlbWriter writes the
        // Joint value itself, so Rig.Joints must be in the order of those values.
        skin.BindJoints(Matrix4x4.Identity, [.. Rig.Joints.Select(joint => joints[joint])]);
        return skin;
    }

    private void AddClip(Move move)
    {
        Animation clip = file.Root.CreateAnimation(move.Name);
        clip.CreateTranslationChannel(joints[Joint.Pelvis], Sample(move, stance => Rig.PositionOf(Joint.Pelvis) + stance.Offset, Vector3.Lerp));
        foreach (Joint joint in Rig.Joints.Where(joint => move.Keys.Any(key => key.Stance.Angles.ContainsKey(joint))))
            clip.CreateRotationChannel(joints[joint], Sample(move, stance => stance.RotationOf(joint), Quaternion.Slerp));
    }

    private static Dictionary<float, T> Sample<T>(Move move, Func<Stance, T> valueOf, Func<T, T, float, T> mix)
    {
        var samples = new Dictionary<float, T>();
        for (int frame = 0; frame <= MathF.Round(move.Keys[^1].Time * KeysPerSecond); frame++)
        {
            float time = (float)frame / KeysPerSecond;
            // At the last key the index steps back by one so that a following key exists; this
            // needs at least two keys, the first at time 0.
            int index = Math.Min(Array.FindLastIndex(move.Keys, key => key.Time <= time), move.Keys.Length - 2);
            var (from, to) = (move.Keys[index], move.Keys[index + 1]);
            float t = Math.Min(1, (time - from.Time) / (to.Time - from.Time));
            // Easing maps t = 0.25 to 0.156 and 0.5 to 0.5, with no speed at either key.
            samples[time] = mix(valueOf(from.Stance), valueOf(to.Stance), move.IsEased ? t * t * (3 - 2 * t) : t);
        }

        return samples;
    }
}
