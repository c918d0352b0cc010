using Engine.Application;
using Engine.Scene;

/// <summary>Tracks the singleton components so that they can be cleared together.</summary>
public static class StageBehaviourSingleMgr
{
    private static readonly List<iStageBehaviourSingleBase> singles = [];

    static StageBehaviourSingleMgr() => App.Ended += singles.Clear;

    public static void Add(iStageBehaviourSingleBase single) => singles.Add(single);

    public static void Remove(iStageBehaviourSingleBase single) => singles.Remove(single);

    /// <summary>Clears every singleton, newest first, and drops destroyed ones. Exceptions are logged and don't stop the loop.</summary>
    public static void ClearAll()
    {
        // Clear may destroy other singletons and shrink the list.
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
