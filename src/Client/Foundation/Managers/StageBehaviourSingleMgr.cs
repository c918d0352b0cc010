using Engine.Application;
using Engine.Scene;

/// <summary>Lists the component singletons, so that all can be cleared at once.</summary>
public static class StageBehaviourSingleMgr
{
    private static readonly List<iStageBehaviourSingleBase> m_StageBehaviourSingleList = [];

    static StageBehaviourSingleMgr() => App.Ended += m_StageBehaviourSingleList.Clear;

    public static void Add(iStageBehaviourSingleBase single) => m_StageBehaviourSingleList.Add(single);

    public static void Remove(iStageBehaviourSingleBase single) => m_StageBehaviourSingleList.Remove(single);

    /// <summary>Clears all, the newest first, and drops those that were destroyed. An error in one is logged.</summary>
    public static void ClearAll()
    {
        for (int i = m_StageBehaviourSingleList.Count - 1; i >= 0; i--)
        {
            iStageBehaviourSingleBase single = m_StageBehaviourSingleList[i];
            if (!EngineObject.IsAlive(single))
            {
                m_StageBehaviourSingleList.RemoveAt(i);
                continue;
            }

            try
            {
                single.Clear();
            }
            catch (Exception e)
            {
                Log.Exception(e, single);
            }
        }
    }
}
