using Engine.Rendering;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>The objects below an animator: the bones that clips find by name, and the renderers and listeners on them.</summary>
internal sealed class Skeleton(Transform root)
{
    private readonly List<(Transform Transform, long AttachOrder)> nodes = [];
    private readonly Dictionary<int, (Transform Transform, long AttachOrder)> byName = [];
    private readonly List<Renderer> renderers = [];
    private readonly Dictionary<MotionClip, int[]> bindings = [];
    private int treeVersion = -1;
    private int walked;

    /// <summary>The bones that some clip has keyed so far. A bone keeps its index; the entry of one that left the tree is null.</summary>
    public List<AnimatedBone?> Bones { get; } = [];

    public List<IPoseListener> Listeners { get; } = [];

    /// <summary>True when a camera sees one of the skeleton's renderers, or when there are no renderers.</summary>
    public bool IsVisible
    {
        get
        {
            foreach (Renderer renderer in renderers)
            {
                if (!renderer.IsPendingDestroy && renderer.IsVisible)
                    return true;
            }

            return renderers.Count == 0;
        }
    }

    /// <summary>Follows changes of the scene tree. Most of them are elsewhere and leave the bindings as they are.</summary>
    public void Refresh(SceneTree tree)
    {
        if (treeVersion == tree.StructureVersion)
            return;
        treeVersion = tree.StructureVersion;
        renderers.Clear();
        Listeners.Clear();
        walked = 0;
        if (Walk(root, attachOrder: 0) && walked == nodes.Count)
            return;
        nodes.RemoveRange(walked, nodes.Count - walked);
        MapNames();
        ReleaseLostBones();
        Rebind();
    }

    /// <summary>For each track of a clip, the index into <see cref="Bones"/>, or -1 when the bone is missing.</summary>
    public int[] Bind(MotionClip clip)
    {
        if (bindings.TryGetValue(clip, out int[]? binding))
            return binding;
        bindings.Add(clip, binding = new int[clip.Tracks.Length]);
        Fill(binding, clip);
        return binding;
    }

    public void RestoreRestPose()
    {
        foreach (AnimatedBone? bone in Bones)
            bone?.RestoreRestPose();
    }

    /// <summary>True when the subtree is the same as in the last walk.</summary>
    private bool Walk(Transform node, long attachOrder)
    {
        bool isSame = walked < nodes.Count && ReferenceEquals(nodes[walked].Transform, node) && nodes[walked].AttachOrder == attachOrder;
        if (walked < nodes.Count)
            nodes[walked] = (node, attachOrder);
        else
            nodes.Add((node, attachOrder));
        walked++;
        foreach (Component component in node.SceneObject.Components)
        {
            if (component is Renderer renderer)
                renderers.Add(renderer);
            if (component is IPoseListener listener)
                Listeners.Add(listener);
        }

        foreach (Transform child in node.Children)
        {
            // The bones below another animator belong to that one.
            if (child.SceneObject.Get<Animator>() is null)
                isSame &= Walk(child, Math.Max(attachOrder, child.LinkOrder));
        }

        return isSame;
    }

    /// <summary>Of two objects with the same name, the one attached first wins, so an attached part never takes over a bone's tracks.</summary>
    private void MapNames()
    {
        byName.Clear();
        foreach (var node in nodes)
        {
            int name = NameHash.Of(node.Transform.Name);
            // The root loses any name clash, because pools rename it after its key.
            if (!byName.TryGetValue(name, out var other) || node.AttachOrder < other.AttachOrder || ReferenceEquals(other.Transform, root))
                byName[name] = node;
        }
    }

    private void ReleaseLostBones()
    {
        for (int i = 0; i < Bones.Count; i++)
        {
            if (Bones[i] is not { } bone || ReferenceEquals(byName.GetValueOrDefault(bone.Name).Transform, bone.Transform))
                continue;
            bone.RestoreRestPose();
            Bones[i] = null;
        }
    }

    private void Rebind()
    {
        foreach (var (clip, binding) in bindings)
        {
            if (clip.IsPendingDestroy)
                bindings.Remove(clip);
            else
                Fill(binding, clip);
        }
    }

    private void Fill(int[] binding, MotionClip clip)
    {
        for (int i = 0; i < binding.Length; i++)
        {
            BoneTrack track = clip.Tracks[i];
            binding[i] = IndexOf(track.Bone);
            if (binding[i] >= 0)
                Bones[binding[i]]!.AddChannels(track);
        }
    }

    private int IndexOf(int name)
    {
        if (!byName.TryGetValue(name, out var node))
            return -1;
        for (int i = 0; i < Bones.Count; i++)
        {
            if (Bones[i]?.Name == name)
                return i;
        }

        if (!Bones.Contains(null))
            Bones.Add(null);
        int free = Bones.IndexOf(null);
        Bones[free] = new(name, node.Transform, isRoot: ReferenceEquals(node.Transform, root));
        return free;
    }
}
