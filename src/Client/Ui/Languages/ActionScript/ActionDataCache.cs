namespace Kp.ActionScript;

/// <summary>Takes back whole trees of nodes.</summary>
public static class ActionDataCache
{
    /// <summary>Nobody may use the tree afterwards: its nodes are handed out again.</summary>
    public static void Cache(ActionDataBase? node)
    {
        switch (node)
        {
            case ActionDataSequence sequence:
                Cache(sequence.actions);
                ActionDataSequence.Cache(sequence);
                break;
            case ActionDataSpawn spawn:
                Cache(spawn.actions);
                ActionDataSpawn.Cache(spawn);
                break;
            case ActionDataRepeat repeat:
                Cache(repeat.action);
                ActionDataRepeat.Cache(repeat);
                break;
            case ActionDataCallFunc call:
                ActionDataCallFunc.Cache(call);
                break;
            case ActionDataGerenic generic:
                ActionDataGerenic.Cache(generic);
                break;
        }
    }

    private static void Cache(List<ActionDataBase> nodes)
    {
        foreach (ActionDataBase node in nodes)
            Cache(node);
    }
}
