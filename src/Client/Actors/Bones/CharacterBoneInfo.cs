using Engine.Application;
using Engine.Scene;

/// <summary>The attach points of a skeleton, or of a part that brings its own bones. Sits on the template's root.</summary>
public class CharacterBoneInfo : StageBehaviour
{
    /// <summary>Indexed by <see cref="EStickBone"/>. Entries may be null.</summary>
    public Transform?[]? m_BoneArray = new Transform?[(int)EStickBone.MaxCount];
    [NotStored]
    public Dictionary<int, Transform>? mBoneDic;

    public Transform m_Transform => Transform;

    /// <summary>Maps the name hash of every active transform under <paramref name="root"/> to it. Of two equal names the first wins.</summary>
    public static Dictionary<int, Transform> GetBoneDic(SceneObject root)
    {
        Transform[] transforms = root.GetAllBelow<Transform>();
        var bones = new Dictionary<int, Transform>(transforms.Length);
        foreach (Transform bone in transforms)
        {
            if (!bones.TryAdd(NameHash.Of(bone.Name), bone))
                Log.Warning($"Skeleton {root.Name} has more than one bone named {bone.Name}; the first is used. Give the bones unique names.", root);
        }

        return bones;
    }

    /// <summary>The bones by name hash, as they were at the first call.</summary>
    public Dictionary<int, Transform> GetBoneDic() => mBoneDic ??= GetBoneDic(SceneObject);

    /// <summary>An attach point; null when the index is out of range or the point is not set.</summary>
    public Transform? GetBone(int index) =>
        index is >= 0 and < (int)EStickBone.MaxCount && index < m_BoneArray?.Length ? m_BoneArray[index] : null;

    /// <inheritdoc cref="GetBone(int)"/>
    public Transform? GetBone(EStickBone bone) => GetBone((int)bone);
}
