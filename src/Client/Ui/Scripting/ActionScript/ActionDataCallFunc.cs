namespace Kp.ActionScript;

/// <summary>An action that calls a function by name.</summary>
public sealed class ActionDataCallFunc() : ActionDataBase(eActionType.CallFunc)
{
    private static readonly NodeRing<ActionDataCallFunc> spare = new(32);

    public string? funcName { get; private set; }

    public List<string> parameters { get; } = [];

    public static ActionDataCallFunc Create(string funcName, List<string> parameters)
    {
        ActionDataCallFunc node = spare.Take();
        node.funcName = funcName;
        node.parameters.Clear();
        node.parameters.AddRange(parameters);
        return node;
    }

    public static void Cache(ActionDataCallFunc node) => spare.Put(node);

    internal override void Clear()
    {
        funcName = null;
        parameters.Clear();
    }
}
