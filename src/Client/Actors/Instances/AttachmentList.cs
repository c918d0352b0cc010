using Engine.Scene;

namespace QUON.Common;

/// <summary>The attachments of one actor or light entity.</summary>
internal sealed class AttachmentList(IModelCommonBase model)
{
    private readonly List<CActorAttachData> records = [];

    public CActorAttachData? Find(int id) => records.Find(record => record.ID == id);

    public CActorAttachData? Find(Transform? attached) => attached is null ? null : records.Find(record => record.mAttachTran == attached);

    public CActorAttachData? Find(ActorInstance? actor) => actor is null ? null : records.Find(record => record.mAttachActor == actor);

    /// <summary>Returns the id of the new attachment, or of the existing one. The actor is the one whose transform is attached, if any.</summary>
    public int Add(
        Transform attached, int boneIndex, Vector3 offset, bool bindNow, ActorInstance? actor = null, Vector3 euler = default, bool autoRemove = false)
    {
        RemoveAbandoned();
        if (Find(attached) is { } existing)
            return existing.ID;
        CActorAttachData record = CActorAttachData.Rent();
        record.mParentActor = model;
        record.mAttachBoneIndex = boneIndex;
        record.mAttachActor = actor;
        record.mOffset = offset;
        record.mEuler = euler;
        record.mAutoRemoveActor = autoRemove;
        record.Take(attached);
        records.Add(record);
        if (bindNow)
            record.AttachObject();
        return record.ID;
    }

    public void Remove(CActorAttachData? record)
    {
        // Out of the list first: recycling runs the game code's effect hook, which may detach things too.
        if (record is not null && records.Remove(record))
            record.Recycle();
    }

    public void RemoveAll()
    {
        while (records.Count > 0)
            Remove(records[0]);
    }

    public void BindAll()
    {
        RemoveAbandoned();
        for (int i = 0; i < records.Count; i++)
            records[i].AttachObject();
    }

    /// <summary>Takes the bound objects off a model that is about to be pooled. <see cref="BindAll"/> puts them on the next one.</summary>
    public void UnbindAll()
    {
        RemoveAbandoned();
        for (int i = 0; i < records.Count; i++)
            records[i].Unbind();
    }

    public void HideAll()
    {
        RemoveAbandoned();
        for (int i = 0; i < records.Count; i++)
            records[i].TempUnAttach();
    }

    // Effects expire and return to their pool without being detached. Rebinding such a record would steal the effect from its next owner.
    private void RemoveAbandoned()
    {
        for (int i = records.Count - 1; i >= 0; i--)
        {
            if (records[i].IsAbandoned)
                Remove(records[i]);
        }
    }
}
