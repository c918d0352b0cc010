namespace GAS.Runtime;

/// <summary>The authored form of <see cref="GameplayEffectVFX"/>.</summary>
[Stored]
public class GameplayEffectVFXConfig
{
    public const int LABEL_WIDTH = 100;

    public SceneObject? VfxTemplate;
    public bool IsAttachToTarget = true;
    public string AttachedPath = "dummy2";
    public Vector3 Offset;
    public Vector3 Rotation;
    public Vector3 Scale = Vector3.One;
    public bool IsGlobalScale = true;
    public bool ActiveWhenAdded = true;
    public float DestroyTime = 1;
    public GameplayTag[]? RequiredTags;
    public GameplayTag[]? ImmunityTags;

    public GameplayEffectVFX ToRuntimeData() => new()
    {
        destroyTime = DestroyTime,
        fxTemplate = VfxTemplate,
        isAttachToTarget = IsAttachToTarget,
        attachedPath = AttachedPath,
        offset = Offset,
        rotation = Rotation,
        scale = Scale,
        isGlobalScale = IsGlobalScale,
        activeWhenAdded = ActiveWhenAdded,
        RequiredTags = RequiredTags,
        ImmunityTags = ImmunityTags,
    };

    public void AttachedPathDefault() => AttachedPath = "dummy2";

    public void AttachedPathDummy1() => AttachedPath = "dummy1";
}
