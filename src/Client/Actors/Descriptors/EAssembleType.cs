namespace QUON.Resource;

/// <summary>The assembler that builds a descriptor.</summary>
public enum EAssembleType
{
    None = 0,
    Character = 1,
    SimpleCharacter = 2,
    Item = 3,
}
