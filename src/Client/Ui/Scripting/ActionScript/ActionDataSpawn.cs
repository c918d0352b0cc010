namespace Kp.ActionScript;

/// <summary>Runs actions in parallel.</summary>
public sealed class ActionDataSpawn() : ActionDataBase(eActionType.Spawn)
{
    private static readonly NodeRing<ActionDataSpawn> spare = new(64);

    public List<ActionDataBase> actions { get; } = [];

    public static ActionDataSpawn Create(List<ActionDataBase> actions)
    {
        ActionDataSpawn node = spare.Take();
        node.actions.Clear();
        node.actions.AddRange(actions);
        return node;
    }

    public static void Cache(ActionDataSpawn node) => spare.Put(node);

    internal override void Clear() => actions.Clear();
}
