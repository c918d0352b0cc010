using QUON.Resource;

/// <summary>Describes a model to build. The game code owns the descriptor; instances and assemblers only refer to it.</summary>
public class ActorResDataBase
{
    /// <summary>Load and assembly priority, highest first. A negative priority loads synchronously.</summary>
    public int resPriority;
    public EAssembleType assembleType;
}
