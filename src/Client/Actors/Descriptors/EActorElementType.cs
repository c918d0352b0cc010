namespace QUON.Common;

/// <summary>The part slots of a character.</summary>
public enum EActorElementType
{
    Actor_Body = 0,
    Actor_Hair = 1,
    Actor_Weapon = 2,
    Actor_Other = 3,
    Actor_Wing = 4,
    Actor_Count = 5,
}
