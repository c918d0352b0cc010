using Engine.Animation;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using QUON.Common;
using SlotAnimUtil;

namespace QUON.Resource;

/// <summary>Builds a character from an <see cref="ActorResData"/>: one skeleton, and one part per slot bound to its bones.</summary>
public class CharacterAssemble : ActorAssemble
{
    private static readonly int rootBoneHash = NameHash.Of("Bip001 Pelvis");
    private static readonly string[] partNames = ["body", "hair", "weapon", "other", "other1", "dynamichair"];

    // The keys are copied in Create: by the time they have loaded, the descriptor may name others.
    private readonly string?[] partKeys = new string?[SlotCount];
    private readonly SceneObject?[] parts = new SceneObject?[partNames.Length];
    private string? skeletonKey;
    private string? controllerKey;
    private ActorResData? descriptor;
    private Dictionary<int, Transform>? bones;
    private CharacterBoneInfo? boneInfo;

    public Transform? rootBoneTran => GetBone(rootBoneHash);

    public override EActorType GetInstanceType() => EActorType.Character_Type;

    public override bool Create(ActorResDataBase? actorResData, SceneObject? parentObj, InstanceLoadedCallBack? fun)
    {
        BeginBuild(parentObj, fun);
        descriptor = actorResData as ActorResData;
        skeletonKey = descriptor?.ActorBone;
        controllerKey = descriptor?.AnimContr;
        for (int slot = 0; slot < SlotCount; slot++)
            partKeys[slot] = descriptor?.GetElementData((EActorElementType)slot)?.mesh;
        LoadResData(descriptor, parentObj);
        return true;
    }

    /// <summary>Lists the skeleton, the controller and the parts, and starts their loads.</summary>
    public void LoadResData(ActorResData? data, SceneObject? parentObj)
    {
        if (data is null)
            return;
        AddResData(data.ActorBone, EAssetType.Asset_Bone, data.resPriority);
        AddResData(data.AnimContr, EAssetType.Asset_Anim, data.resPriority);
        for (int slot = 0; slot < SlotCount; slot++)
            CreateForActorElementData(data.GetElementData((EActorElementType)slot));
        CreateCallBackForList(parentObj);
    }

    public override SceneObject? Generate(SceneObject? parentObj)
    {
        ReleasePreviousBuild();
        if (mActorObj != null)
            return mActorObj;
        mActorObj = TakeClone(ActorBoneRes.GetInstance(), skeletonKey);
        if (mActorObj == null)
        {
            Clear();
            return null;
        }

        SetUpAnimator(mActorObj.Get<Animator>(), parentObj);
        boneInfo = mActorObj.Get<CharacterBoneInfo>();
        bones = boneInfo?.GetBoneDic() ?? CharacterBoneInfo.GetBoneDic(mActorObj);
        mRenderDatas = new RendererData?[SlotCount];
        mActorObj.Transform.LocalPosition = Vector3.Zero;
        mActorObj.Transform.LocalScale = Vector3.One;
        mActorObj.Transform.LocalRotation = Quaternion.Identity;
        for (int slot = 0; slot < SlotCount; slot++)
            mRenderDatas[slot] = GeneratePart(slot);
        return mActorObj;
    }

    /// <summary>
    /// Also registers the descriptor's clips and plays the first. The game code loads them beforehand through <see cref="ActorAnimRes"/>,
    /// as "controller key/clip name".
    /// </summary>
    public override void DynamicLoadAnimation(Animator? animator, SceneObject? parentObj)
    {
        base.DynamicLoadAnimation(animator, parentObj);
        if (SlotAnimatorControl is not { } control || descriptor is null)
            return;
        control.Init(controllerKey, parentObj);
        if (descriptor.Animations is not [var first, ..] names)
            return;
        foreach (string name in names)
        {
            string key = SlotAnimControl.ClipKey(controllerKey, name);
            control.AddAnimation(name, key, ActorAnimRes.GetInstance().GetActorElement(key, isClone: false) as MotionClip);
        }

        control.PlayAnimation(PlayAnimationParameter.Default(first), playDefault: true);
    }

    /// <summary>Names a part after its slot and parents it: at the head when it has a head point of its own, else at the model's root.</summary>
    public void AttachDynamicObj(int index, SceneObject? partObj)
    {
        if (partObj == null)
            return;
        partObj.Name = partNames[index];
        parts[index] = partObj;
        ResetWorldPose(partObj.Transform);
        Transform? partPoint = partObj.Get<CharacterBoneInfo>()?.GetBone(EStickBone.Head);
        if (!AttackObjectToObj(partObj, partPoint, GetBoneByIndex((int)EStickBone.Head)))
            AttackObjectToRoot(partObj);
        partObj.Active = true;
    }

    public bool AttackObjectToRoot(SceneObject? part)
    {
        if (part == null || mActorObj == null)
            return false;
        part.Transform.SetParent(mActorObj.Transform, keepWorld: true);
        ResetWorldPose(part.Transform);
        return true;
    }

    /// <summary>Parents a part so that its point <paramref name="partTran"/> coincides with the skeleton's <paramref name="attachTran"/>.</summary>
    public bool AttackObjectToObj(SceneObject? part, Transform? partTran, Transform? attachTran)
    {
        if (part == null || partTran == null || attachTran == null)
            return false;
        Transform root = part.Transform;
        Vector3 scale = root.LocalScale;
        root.SetParent(attachTran, keepWorld: true);
        root.LocalPosition = Vector3.Zero;
        root.Rotation = attachTran.Rotation * Quaternion.Inverse(partTran.Rotation);
        root.LocalScale = scale;
        root.LocalPosition = -attachTran.ToLocal(partTran.Position);
        return true;
    }

    /// <summary>The skeleton's bone of a name hash, or null.</summary>
    public Transform? GetBone(int hash) => bones?.GetValueOrDefault(hash);

    /// <summary>An attach point, or the model's root when the skeleton lacks it. Null without a model.</summary>
    public Transform? GetBoneByIndex(int index)
    {
        if (mActorObj == null)
            return null;
        Transform? point = boneInfo.OrNull()?.GetBone(index);
        return point.OrNull() ?? mActorObj.Transform;
    }

    /// <summary>The part in a slot, or null.</summary>
    public SceneObject? GetPartObj(int index) => (uint)index < parts.Length ? parts[index] : null;

    /// <summary>Accepts the call and changes nothing: parts are colored through material properties.</summary>
    public bool ChangePartColor(EActorElementType elementType, Color color, EMaskColorIndex maskIndex) => true;

    /// <inheritdoc cref="ChangePartColor(EActorElementType, Color, EMaskColorIndex)"/>
    public bool ChangePartColor(EActorElementType elementType, Color[]? colors) => true;

    public override void Clear()
    {
        base.Clear();
        descriptor = null;
        skeletonKey = null;
    }

    private protected override void ForgetModel()
    {
        base.ForgetModel();
        Array.Clear(parts);
        bones = null;
        boneInfo = null;
    }

    private static void ResetWorldPose(Transform part)
    {
        part.Position = Vector3.Zero;
        part.Rotation = Quaternion.Identity;
        part.LocalScale = Vector3.One;
    }

    private void SetUpAnimator(Animator? animator, SceneObject? holder)
    {
        if (animator == null)
            return;
        animator.AlwaysAnimate = true;
        if (m_IsUseDynamicAnim)
            DynamicLoadAnimation(animator, holder);
        else
            animator.Controller = ActorAnimRes.GetInstance().GetActorElement(controllerKey, isClone: false) as AnimationController;
    }

    private RendererData? GeneratePart(int slot)
    {
        SceneObject? part = TakeClone(ActorMeshRes.GetInstance(), partKeys[slot]);
        // A skeleton may bring a part of its own, which is shown while the slot is empty.
        mActorObj!.Transform.Find(partNames[slot])?.SceneObject.Active = part == null;
        if (part == null)
            return null;
        AttachDynamicObj(slot, part);
        DrawnSkin[] skins = part.GetAllBelow<DrawnSkin>();
        foreach (DrawnSkin skin in skins)
        {
            BindBones(skin);
            UseOwnMaterials(skin);
        }

        return new RendererData([.. skins]);
    }

    private void BindBones(DrawnSkin skin)
    {
        skin.RootBone = rootBoneTran;
        if (skin.SceneObject.Get<BoneIndex>() is not { } index)
            return;
        ReadOnlySpan<int> hashes = index.GetHashes();
        var bound = new Transform?[hashes.Length];
        for (int i = 0; i < bound.Length; i++)
            bound[i] = GetBone(hashes[i]);
        skin.Bones = bound;
    }

    private static void UseOwnMaterials(DrawnSkin skin)
    {
        // Reading the property makes the copies.
        foreach (Material material in skin.OwnMaterials)
        {
            if (SimpleMipmapHelper.IsFixActorMipmap)
                SimpleMipmapHelper.FixActorMipmap(material);
        }
    }
}
