using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Resource;

/// <summary>
/// Plays clips that were baked into a texture. The shader does the skinning, so all models with the same mesh and material share one draw call.
/// It drives the mesh renderers on the direct children of its object.
/// </summary>
public class AnimationInstancing : StageBehaviour
{
    private const int TexelsPerBone = 2;
    private const float GroundOffset = 0.005f;

    private static readonly int frameIndexId = Shader.Property("_CurFramIndex");
    private static readonly int textureWidthId = Shader.Property("_SkinningTexW");
    private static readonly int textureHeightId = Shader.Property("_SkinningTexH");
    private static readonly int textureSizeId = Shader.Property("_SkinningTexSize");
    private static readonly int horizontalPlaneId = Shader.Property("_HorizontalPlane");
    private static readonly int dissolveId = Shader.Property("_Dissolve");
    private static readonly PropertyBlock block = new();

    public AnimationData? data;

    /// <summary>Whether the default clip starts when the component is created.</summary>
    public bool playDefaultAnim;

    /// <summary>The name of the current clip. Its value on the template is the default clip.</summary>
    public string? _curclipName;

    private readonly Dictionary<string, TextureAnimationClip> clips = [];
    private readonly List<DrawnMesh> renderers = [];
    private BoundBones? boundBones;
    private string? defaultClip;
    private int boneCount;
    // A float would no longer advance after a day and a half.
    private double time;
    private float clipLength;
    private bool isFrameDirty = true;

    public float speed { get; set; } = 1;

    /// <summary>Width and height of the bone texture and their inverses, once <see cref="EcsAwake"/> has run.</summary>
    public Vector4 TexSize { get; private set; } = new(128, 128, 1f / 128, 1f / 128);

    /// <summary>Null before the first clip and after a request for an unknown one.</summary>
    public TextureAnimationClip? CurrentClip { get; private set; }

    /// <summary>-1 until a frame has been computed.</summary>
    public int CurFrameIndex { get; private set; } = -1;

    /// <summary>Always 0: baked clips switch without a cross-fade.</summary>
    public float TLerp => 0;

    /// <inheritdoc cref="TLerp"/>
    public int PreFrameIndex => 0;

    private Texture? BoneTexture => data.OrNull()?.animaTexture is [var first, ..] ? first.OrNull() : null;

    /// <summary>Sets the materials up for the entity renderer, which reads the texture size as one vector.</summary>
    public void EcsAwake()
    {
        if (BoneTexture is not { } texture)
            return;
        TexSize = new(texture.Width, texture.Height, 1f / texture.Width, 1f / texture.Height);
        foreach (DrawnMesh renderer in renderers)
            renderer.SharedMaterial.OrNull()?.Set(textureSizeId, TexSize);
    }

    /// <summary>Starts a clip. An unknown name stops playback on the frame that is shown.</summary>
    public void Play(string name, float normalizedTime = 0)
    {
        if (name != _curclipName)
        {
            _curclipName = name;
            isFrameDirty = true;
        }

        CurrentClip = GetClip(name);
        clipLength = CurrentClip == null ? 0 : (float)CurrentClip.frameCount / CurrentClip.frameRate;
        time = clipLength * normalizedTime;
        if (isFrameDirty)
            UpdateAnimation(0);
    }

    /// <summary>Starts a clip like <see cref="Play"/>. Baked clips can't blend, so <paramref name="fadeLength"/> is ignored.</summary>
    public void CrossFade(string name, float fadeLength, float normalizedTime = 0) => Play(name, normalizedTime);

    public void PlayDefaultAnim()
    {
        if (!string.IsNullOrEmpty(defaultClip))
            Play(defaultClip);
    }

    /// <summary>Null for an unknown name.</summary>
    public TextureAnimationClip? GetClip(string? clipName) => clipName == null ? null : clips.GetValueOrDefault(clipName);

    /// <summary>True until the current clip has played <paramref name="loopTimes"/> times.</summary>
    public bool IsPlaying(int loopTimes) => time < clipLength * loopTimes;

    /// <summary>True while the current clip loops or has not reached its end.</summary>
    public bool IsPlayingEx() => CurrentClip != null && (CurrentClip.isLoop || time < clipLength);

    /// <summary>Advances the clip by <paramref name="changeTime"/> seconds. Renderers and bound bones are only written when the frame changes.</summary>
    public void UpdateAnimation(float changeTime)
    {
        if (CurrentClip is not { } clip)
            return;
        time += changeTime;
        int frame = FrameAt(clip, time);
        if (frame == CurFrameIndex && !isFrameDirty)
            return;
        CurFrameIndex = frame;
        isFrameDirty = false;
        WriteFrame(clip);
        boundBones?.ApplyPose(clip, frame);
    }

    public void SetDissolveValue(float value)
    {
        foreach (DrawnMesh renderer in renderers)
        {
            if (renderer != null)
                RendererData.WriteFloat(renderer, dissolveId, value);
        }
    }

    /// <summary>The bone name of an attach point, or null when the data has no such index.</summary>
    public string? GetBoneNameByIdx(int index) => data != null && (uint)index < (uint)data.exportBoneName.Length ? data.exportBoneName[index] : null;

    /// <summary>
    /// Returns a child transform that follows the named bone, or null for an empty name. The model owns it; pair each call with <see cref="UnBindBone"/>.
    /// </summary>
    public Transform? BindBone(string? boneName) =>
        string.IsNullOrEmpty(boneName) ? null : (boundBones ??= new(Transform)).Bind(boneName, CurrentClip, CurFrameIndex);

    /// <summary>Releases one binding. After the last one the transform stays where it is.</summary>
    public void UnBindBone(string? boneName)
    {
        if (!string.IsNullOrEmpty(boneName))
            boundBones?.Unbind(boneName);
    }

    /// <summary>Does nothing: baked clips switch without a cross-fade.</summary>
    public void ResetTransition() { }

    /// <inheritdoc cref="TLerp"/>
    public float ComputeCrossFade(float changeTime) => 0;

    /// <summary>Plays as at first, for a model that goes back to its pool.</summary>
    internal void ForgetOwner()
    {
        speed = 1;
        // No clip has this name, so playback stops.
        Play("");
        if (playDefaultAnim)
            PlayDefaultAnim();
    }

    protected override void OnCreated()
    {
        if (data != null)
        {
            boneCount = data.boneCount;
            foreach (TextureAnimationClip clip in data.clips)
                clips[clip.name] = clip;
        }

        for (int i = 0; i < Transform.ChildCount; i++)
            renderers.AddRange(Transform.Child(i).SceneObject.GetAll<DrawnMesh>());
        WriteTextureSize();
        defaultClip = _curclipName;
        if (playDefaultAnim)
            PlayDefaultAnim();
    }

    // The property blocks of a pooled model have been reset, so the frame must be written even if it is the same.
    protected override void OnEnabled() => isFrameDirty = true;

    protected override void OnFrame() => UpdateAnimation(speed * Time.Delta);

    private static int FrameAt(TextureAnimationClip clip, double seconds)
    {
        float exact = (float)(seconds * clip.frameRate);
        int frame = float.IsPositiveInfinity(exact) ? int.MinValue : (int)exact;
        if (frame < clip.frameCount)
            return frame;
        return clip.isLoop && clip.frameCount > 0 ? frame % clip.frameCount : clip.frameCount - 1;
    }

    private void WriteTextureSize()
    {
        if (BoneTexture is not { } texture)
            return;
        foreach (DrawnMesh renderer in renderers)
        {
            renderer.SharedMaterial.OrNull()?.Set(textureWidthId, (float)texture.Width);
            renderer.SharedMaterial.OrNull()?.Set(textureHeightId, (float)texture.Height);
        }
    }

    private void WriteFrame(TextureAnimationClip clip)
    {
        // A negative speed can take the index below 0, where the texels belong to another clip.
        float firstTexel = clip.pixelStartIndex + boneCount * Math.Max(CurFrameIndex, 0) * TexelsPerBone;
        foreach (DrawnMesh renderer in renderers)
        {
            if (renderer == null)
                continue;
            renderer.ReadBlock(block);
            block.Set(frameIndexId, firstTexel);
            block.Set(horizontalPlaneId, renderer.Transform.Position.Y - GroundOffset);
            renderer.WriteBlock(block);
        }
    }
}
