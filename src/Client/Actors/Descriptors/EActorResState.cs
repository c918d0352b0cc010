namespace QUON.Common;

/// <summary>The load state of an <see cref="ActorInstance"/>.</summary>
public enum EActorResState
{
    State_None = 0,
    State_Loaded = 1,
    State_Failed = 2,
    State_Num = 3,
}
