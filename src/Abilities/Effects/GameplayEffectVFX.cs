namespace GAS.Runtime;

/// <summary>An effect's inline VFX settings. A callback of the game turns them into a cue.</summary>
public struct GameplayEffectVFX
{
    public float destroyTime;
    public SceneObject? fxTemplate;
    public bool isAttachToTarget;

    /// <summary>The attach point on the target.</summary>
    public string attachedPath;
    public Vector3 offset;
    public Vector3 rotation;
    public Vector3 scale;
    public bool isGlobalScale;
    public bool activeWhenAdded;
    public GameplayTag[]? RequiredTags;
    public GameplayTag[]? ImmunityTags;
}
