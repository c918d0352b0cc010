using Engine.Scene;
using QUON.Common;

/// <summary>A model that objects and effects can be attached to.</summary>
public interface IModelCommonBase
{
    /// <summary>The root transform. Null for a light entity without a model.</summary>
    Transform? GetTran();

    /// <summary>An attach point by its <see cref="EStickBone"/>. A missing one gives null when <paramref name="canEmpty"/>, else the root.</summary>
    Transform? GetBoneByIndex(int index, bool canEmpty = false);

    /// <summary>Parents a transform under an attach point. Returns the attachment id, or -1.</summary>
    int AttachingSth(Transform? trans, int attachedPointIndex, Vector3 offSet);

    /// <summary>Ends the attachment. The transform stays under the bone, so the caller must move or destroy it.</summary>
    void UnAttachSth(Transform? attachTran);

    /// <summary>Null for a model that can't be animated.</summary>
    CharacterAnimator? GetAnimator();
}
