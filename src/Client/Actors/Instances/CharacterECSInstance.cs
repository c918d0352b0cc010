namespace QUON.Common;

/// <summary>A character whose model the game code's entity system takes over as built: it is not parented, scaled or animated here.</summary>
public class CharacterECSInstance : CharacterInstance
{
    public override void Generate()
    {
        ReleaseAssemble(ref mOldActorAssemble);
        m_ActorObj = mActorAssemble?.Generate(root);
        if (m_ActorObj == null)
        {
            m_ResState = EActorResState.State_Failed;
            LoadFailCallBack();
            return;
        }

        m_ResState = EActorResState.State_Loaded;
        m_IsLoaded = true;
        LoadsuccessCallBack();
    }
}
