using Engine.Application;
using Engine.Scene;

/// <summary>Lists the component singletons, so that all can be cleared at once.</summary>
public static class StageBehaviourSingleMgr
{
    private static readonly List<iStageBehaviourSingleBase> singles = [];

    static StageBehaviourSingleMgr() => App.Ended += singles.Clear;

    public static void Add(iStageBehaviourSingleBase single) => singles.Add(single);

    public static void Remove(iStageBehaviourSingleBase single) => singles.Remove(single);

    /// <summary>Clears all, the newest first, and drops those that were destroyed. An error in one is logged.</summary>
    public static void ClearAll()
    {
        // One that is cleared may destroy others.
        for (int i = singles.Count - 1; i >= 0; i = Math.Min(i, singles.Count) - 1)
        {
            iStageBehaviourSingleBase single = singles[i];
            if (!EngineObject.IsAlive(single))
            {
                singles.RemoveAt(i);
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
