namespace Kp.ActionScript;

/// <summary>Runs actions one after another.</summary>
public sealed class ActionDataSequence() : ActionDataBase(eActionType.Sequence)
{
    private static readonly NodeRing<ActionDataSequence> spare = new(64);

    public List<ActionDataBase> actions { get; } = [];

    public static ActionDataSequence Create(List<ActionDataBase> actions)
    {
        ActionDataSequence node = spare.Take();
        node.actions.Clear();
        node.actions.AddRange(actions);
        return node;
    }

    public static void Cache(ActionDataSequence node) => spare.Put(node);

    internal override void Clear() => actions.Clear();
}
