namespace QUON.Common;

public enum EActorType
{
    Item_Type = 0,
    Character_Type = 1,
    Type_Count = 2,
}
