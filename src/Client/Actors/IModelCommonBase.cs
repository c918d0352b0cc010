using Engine.Scene;

/// <summary>A model to which something can be attached.</summary>
public interface IModelCommonBase
{
    /// <summary>The model's root.</summary>
    Transform GetTran();

    /// <summary>A bone, by its <see cref="EStickBone"/>. A missing one is null or, unless <paramref name="canEmpty"/>, the root.</summary>
    Transform? GetBoneByIndex(int index, bool canEmpty = false);

    /// <summary>Hangs something on a bone; gives the number of the attachment, or -1.</summary>
    int AttachingSth(Transform trans, int attachedPointIndex, Vector3 offSet);

    void UnAttachSth(Transform attachTran);
}
