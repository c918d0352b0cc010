using Engine.Scene;

/// <summary>Reference-counted child objects that follow the bones of a baked model, which has no bone transforms of its own.</summary>
internal sealed class BoundBones(Transform model)
{
    private readonly List<Binding> bindings = [];

    public Transform Bind(string name, TextureAnimationClip? clip, int frame)
    {
        if (Find(name) is not { } binding)
            bindings.Add(binding = new(new SceneObject(name, model).Transform));
        if (binding.Count++ == 0 && clip != null)
            binding.TryApplyPose(clip, frame);
        return binding.Transform;
    }

    public void Unbind(string name)
    {
        if (Find(name) is { Count: > 0 } binding)
            binding.Count--;
    }

    /// <summary>Poses the bound bones in bind order, up to the first one that the clip lacks.</summary>
    public void ApplyPose(TextureAnimationClip clip, int frame)
    {
        foreach (Binding binding in bindings)
        {
            if (binding.Count > 0 && !binding.TryApplyPose(clip, frame))
                return;
        }
    }

    private Binding? Find(string name)
    {
        foreach (Binding binding in bindings)
        {
            if (binding.Transform.Name == name)
                return binding;
        }

        return null;
    }

    private sealed class Binding(Transform transform)
    {
        public Transform Transform => transform;

        public int Count { get; set; }

        /// <summary>False when the clip has no data for this bone.</summary>
        public bool TryApplyPose(TextureAnimationClip clip, int frame)
        {
            foreach (TextureAnimationClip.Bone bone in clip.bones)
            {
                if (!string.Equals(bone.boneName, transform.Name, StringComparison.OrdinalIgnoreCase))
                    continue;
                if ((uint)frame < (uint)bone.frames.Length)
                {
                    Matrix4 pose = bone.frames[frame];
                    transform.LocalPosition = pose.Position;
                    transform.LocalRotation = pose.Rotation;
                    transform.LocalScale = pose.Scale;
                }

                return true;
            }

            return false;
        }
    }
}
