namespace Kp.ActionScript;

/// <summary>A node of an action script. Who has run the tree gives it back through <see cref="ActionDataCache"/>.</summary>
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

    /// <summary>Drops what it holds, before it waits for its next use.</summary>
    internal abstract void Clear();
}
