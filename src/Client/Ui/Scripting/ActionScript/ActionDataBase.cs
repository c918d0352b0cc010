namespace Kp.ActionScript;

/// <summary>A pooled node of a parsed action script. After running a tree, return it with <see cref="ActionDataCache"/>.</summary>
public abstract class ActionDataBase
{
    protected ActionDataBase(eActionType type) => actionType = type;

    public enum eActionType
    {
        Sequence = 0,
        Spawn = 1,
        Repeat = 2,
        CallFunc = 3,
        Generic = 4,
    }

    public eActionType actionType { get; }

    /// <summary>Drops the node's references before it returns to the pool.</summary>
    internal abstract void Clear();
}
