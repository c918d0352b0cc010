namespace Kp.ActionScript;

/// <summary>Returns whole action trees to the node pools.</summary>
public static class ActionDataCache
{
    /// <summary>Returns a node and its descendants to their pools; don't use the tree afterwards.</summary>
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
