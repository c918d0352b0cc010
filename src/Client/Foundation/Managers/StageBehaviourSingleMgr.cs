using Engine.Application;
using Engine.Scene;

/// <summary>Tracks the singleton components so that they can be cleared together.</summary>
public static class StageBehaviourSingleMgr
{
    private static readonly List<iStageBehaviourSingleBase> singles = [];

    static StageBehaviourSingleMgr() => App.Ended += singles.Clear;

    public static void Add(iStageBehaviourSingleBase single) => singles.Add(single);

    public static void Remove(iStageBehaviourSingleBase single) => singles.Remove(single);

    /// <summary>Clears every singleton, newest first, and drops destroyed ones. Exceptions are logged, since the pool manager always throws one.</summary>
    public static void ClearAll()
    {
        // Reverse copies the list, because Clear may destroy other singletons.
        foreach (iStageBehaviourSingleBase single in singles.AsEnumerable().Reverse())
        {
            if (EngineObject.IsAlive(single))
                Callbacks.Run(static each => each.Clear(), single);
            else
                singles.Remove(single);
        }
    }
}
