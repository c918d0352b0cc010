using Engine.Scene;

/// <summary>One baked clip of an <see cref="AnimationData"/>.</summary>
[Stored]
public class TextureAnimationClip
{
    public string name = "";

    /// <summary>The linear index of the texel at which the first frame starts.</summary>
    public int pixelStartIndex;
    public int frameCount;
    public int frameRate;
    public bool isLoop;

    /// <summary>The bones that transforms can be bound to.</summary>
    public Bone[] bones = [];

    [Stored]
    public class Bone
    {
        public string boneName = "";

        /// <summary>The bone's transform in model space, one matrix per frame.</summary>
        public Matrix4[] frames = [];
    }
}
