namespace QUON.Resource;

/// <summary>The types of resources that are loaded by name. The type's name is the prefix of an asset's address.</summary>
public enum ResourceType
{
    None = -1,
    Particle,
    PanelTemplate,
    Texture,
    TimelineP,
    Scene,
    ModelTemplate,
    AllShader,
    UIAtlas,
    Spine,
    Video,
    TimelineR,
    Audio,
    BinaryData,
    StageAudio,
    Material,
    ScriptObject,
    BelowOnlyUseByCode,
    Item_Material,
    Item_Mesh,
    Character_Bone,
    Character_Material,
    Character_Mesh,
    Character_Anim,
    TypeCount,
}
