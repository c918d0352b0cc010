namespace Kp.ActionScript;

/// <summary>Any action other than Sequence, Spawn, Repeat and CallFunc: a name, parameters and an easing curve.</summary>
public sealed class ActionDataGerenic() : ActionDataBase(eActionType.Generic)
{
    private static readonly NodeRing<ActionDataGerenic> spare = new(128);

    public string? actionName { get; private set; }

    public List<string> parameters { get; } = [];

    public EaseFunctions.Ease ease { get; private set; }

    public static ActionDataGerenic Create(string actionName, List<string> parameters, EaseFunctions.Ease ease)
    {
        ActionDataGerenic node = spare.Take();
        (node.actionName, node.ease) = (actionName, ease);
        node.parameters.Clear();
        node.parameters.AddRange(parameters);
        return node;
    }

    public static void Cache(ActionDataGerenic node) => spare.Put(node);

    internal override void Clear()
    {
        (actionName, ease) = (null, EaseFunctions.Ease.Linear);
        parameters.Clear();
    }
}
