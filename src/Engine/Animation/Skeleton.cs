using Engine.Rendering;
using Engine.Scene;

namespace Engine.Animation;

/// <summary>What stands below an animator: the bones that clips find by name, and who cares for them.</summary>
internal sealed class Skeleton(Transform root)
{
    private readonly List<Transform> bones = [];
    private readonly Dictionary<int, int> byName = [];
    private readonly List<Renderer> renderers = [];
    private readonly List<IPoseListener> listeners = [];
    private readonly Dictionary<MotionClip, int[]> bindings = [];
    private int shape = -1, walked;

    public IReadOnlyList<Transform> Bones => bones;

    public List<IPoseListener> Listeners => listeners;

    /// <summary>Whether a camera shows something of it, or nothing of it can be shown.</summary>
    public bool IsSeen
    {
        get
        {
            foreach (Renderer renderer in renderers)
            {
                if (!renderer.IsDoomed && renderer.IsVisible)
                    return true;
            }

            return renderers.Count == 0;
        }
    }

    /// <summary>Follows changes of the tree. Most are elsewhere: then the walk finds all as it was.</summary>
    public void Refresh(SceneTree tree)
    {
        if (shape == tree.Shape)
            return;
        shape = tree.Shape;
        renderers.Clear();
        listeners.Clear();
        walked = 0;
        bool isSame = Walk(root) && walked == bones.Count;
        if (isSame)
            return;
        bones.RemoveRange(walked, bones.Count - walked);
        byName.Clear();
        bindings.Clear();
        for (int i = 0; i < bones.Count; i++)
            byName.TryAdd(NameHash.Of(bones[i].Name), i);
    }

    /// <summary>For each track of a clip the number of its bone; -1 for a missing one.</summary>
    public int[] Bind(MotionClip clip)
    {
        if (!bindings.TryGetValue(clip, out int[]? found))
            bindings.Add(clip, found = Array.ConvertAll(clip.Tracks, track => byName.GetValueOrDefault(track.Bone, -1)));
        return found;
    }

    private bool Walk(Transform t)
    {
        bool isSame = walked < bones.Count && ReferenceEquals(bones[walked], t);
        if (!isSame)
        {
            if (walked < bones.Count)
                bones[walked] = t;
            else
                bones.Add(t);
        }

        walked++;
        foreach (Component component in t.SceneObject.Components)
        {
            if (component is Renderer renderer)
                renderers.Add(renderer);
            if (component is IPoseListener listener)
                listeners.Add(listener);
        }

        foreach (Transform child in t.Children)
        {
            // Another animator's bones are its own.
            if (child.SceneObject.Get<Animator>() is null)
                isSame &= Walk(child);
        }

        return isSame;
    }
}
