namespace Kp.ActionScript;

/// <summary>Runs an action several times.</summary>
public sealed class ActionDataRepeat() : ActionDataBase(eActionType.Repeat)
{
    private static readonly NodeRing<ActionDataRepeat> spare = new(64);

    /// <summary>The repeat count as written in the script, not evaluated.</summary>
    public string? times { get; private set; }

    public ActionDataBase? action { get; private set; }

    public static ActionDataRepeat Create(string times, ActionDataBase action)
    {
        ActionDataRepeat node = spare.Take();
        (node.times, node.action) = (times, action);
        return node;
    }

    public static void Cache(ActionDataRepeat node) => spare.Put(node);

    internal override void Clear() => (times, action) = (null, null);
}
