using Engine.Graphics;
using Engine.Scene;

/// <summary>The clips of one model, baked into a texture by the content builder.</summary>
public class AnimationData : DataObject
{
    /// <summary>Bones per frame in the texture; each takes two texels.</summary>
    public int boneCount;

    /// <summary>The bone names of the attach points, indexed by <see cref="EStickBone"/>.</summary>
    public string[] exportBoneName = [];

    /// <summary>The bone textures. Only the first one is used.</summary>
    public Texture?[] animaTexture = [];

    public TextureAnimationClip[] clips = [];
}
