using QUON.Resource;

namespace QUON.Common;

/// <summary>An item: one whole model without animation. Return it with <see cref="ActorManager.RemoveInstance"/>.</summary>
public class ItemInstance : ActorInstance
{
    private ActorAssemble? assemble;

    public override EActorType GetInstanceType() => EActorType.Item_Type;

    /// <summary>Starts loading the model. A failure sets <see cref="ActorInstance.loadFailed"/> but invokes no waiting callback.</summary>
    public bool Create(ActorElementData? elementData)
    {
        ActorAssembleMgr.Instance.AddActorCreator(assemble);
        assemble ??= ActorAssembleMgr.Instance.GetIncRes(EAssembleType.Item)!;
        // A failure callback added for this build must not fire for the previous one.
        if (loadFailed)
            m_ResState = EActorResState.State_None;
        return assemble.Create(elementData, root, Generate);
    }

    public override void Generate()
    {
        if (assemble is null)
            return;
        Attachments.UnbindAll();
        m_ActorObj = assemble.Generate(root);
        if (m_ActorObj == null)
        {
            m_BoneInfo = null;
            TempUnAttachAll();
            m_ResState = EActorResState.State_Failed;
            return;
        }

        PlaceModel(m_ActorObj);
        m_BoneInfo = ModelSearch.FindShown<CharacterBoneInfo>(m_ActorObj);
        m_ResState = EActorResState.State_Loaded;
        SelfOffMove();
        DelayAttach();
        LoadsuccessCallBack();
    }

    public override void Clear()
    {
        if (assemble is not null)
            ActorAssembleMgr.Instance.RemoveActorCreator(assemble);
        assemble = null;
        if (this != null)
            tran.SetParent(null, keepWorld: true);
        base.Clear();
    }
}
