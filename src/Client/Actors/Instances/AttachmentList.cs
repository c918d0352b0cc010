using Engine.Application;
using Engine.Scene;

namespace QUON.Common;

/// <summary>The attachments of one actor or light entity.</summary>
internal sealed class AttachmentList(IModelCommonBase model)
{
    private readonly List<CActorAttachData> records = [];

    public IModelCommonBase Model => model;

    public CActorAttachData? Find(int id) => records.Find(record => record.ID == id);

    public CActorAttachData? Find(Transform? attached) => attached is null ? null : records.Find(record => record.mAttachTran == attached);

    public CActorAttachData? Find(ActorInstance? actor) => actor is null ? null : records.Find(record => record.mAttachActor == actor);

    /// <summary>Returns the id of the new attachment, or of the existing one.</summary>
    public int Add(Transform attached, int boneIndex, Vector3 offset, bool bindNow)
    {
        RemoveAbandoned();
        if (Find(attached) is { } existing)
            return existing.ID;
        CActorAttachData record = Rent(attached, boneIndex, offset);
        record.Take(attached, this);
        return Append(record, bindNow);
    }

    /// <inheritdoc cref="Add(Transform, int, Vector3, bool)"/>
    public int Add(ActorInstance actor, int boneIndex, Vector3 offset, Vector3 euler, bool autoRemove, bool bindNow)
    {
        if (Find(actor) is { } existing)
            return existing.ID;
        CActorAttachData record = Rent(actor.Transform, boneIndex, offset);
        if (actor.AttachedTo?.Find(actor) is { } previous)
            record.TakeOver(previous);
        actor.AttachedTo?.Forget(actor);
        actor.AttachedTo = this;
        record.mAttachActor = actor;
        record.mEuler = euler;
        record.mAutoRemoveActor = autoRemove;
        return Append(record, bindNow);
    }

    public void Remove(CActorAttachData? record)
    {
        // Out of the list first: recycling runs the game code's effect hook, which may detach things too.
        if (record is not null && records.Remove(record))
            record.Recycle();
    }

    /// <summary>Drops the record of an actor that is being removed or attached elsewhere, without touching the actor.</summary>
    public void Forget(ActorInstance actor)
    {
        actor.AttachedTo = null;
        CActorAttachData? record = Find(actor);
        record?.mAttachActor = null;
        Remove(record);
    }

    public void RemoveAll()
    {
        while (records.Count > 0)
            Remove(records[0]);
    }

    public void BindAll()
    {
        RemoveAbandoned();
        ForEach(static record => record.AttachObject());
    }

    /// <summary>Takes the bound objects off a model that is about to be pooled. <see cref="BindAll"/> puts them on the next one.</summary>
    public void ParkBound()
    {
        RemoveAbandoned();
        ForEach(static record =>
        {
            if (record.mParentTran != null)
                record.Park();
        });
    }

    public void HideAll()
    {
        RemoveAbandoned();
        ForEach(static record => record.TempUnAttach());
    }

    /// <summary>For actions that do nothing the second time. They move objects, whose hooks may attach and detach others.</summary>
    private void ForEach(Action<CActorAttachData> action)
    {
        for (int i = 0; i < records.Count;)
        {
            CActorAttachData record = records[i];
            Callbacks.Run(action, record);
            i = i < records.Count && records[i] == record ? i + 1 : 0;
        }
    }

    private CActorAttachData Rent(Transform attached, int boneIndex, Vector3 offset)
    {
        CActorAttachData record = CActorAttachData.Rent();
        record.mParentActor = model;
        record.mAttachTran = attached;
        record.mAttachBoneIndex = boneIndex;
        record.mOffset = offset;
        return record;
    }

    private int Append(CActorAttachData record, bool bindNow)
    {
        int id = record.ID;
        records.Add(record);
        if (bindNow)
            record.AttachObject();
        return id;
    }

    // A pooled effect may belong to someone else by now; rebinding its record would steal it.
    private void RemoveAbandoned()
    {
        for (int i = records.Count - 1; i >= 0; i--)
        {
            if (records[i].IsAbandoned)
                Remove(records[i]);
        }
    }
}
