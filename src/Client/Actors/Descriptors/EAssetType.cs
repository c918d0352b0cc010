namespace QUON.Common;

/// <summary>The kind of an actor resource; selects the manager that loads it.</summary>
public enum EAssetType
{
    /// <summary>A skeleton template.</summary>
    Asset_Bone = 0,
    Asset_Material = 1,
    /// <summary>A part template.</summary>
    Asset_Mesh = 2,
    /// <summary>An animation controller or a clip.</summary>
    Asset_Anim = 3,
    /// <summary>A whole-model template.</summary>
    Asset_SceneObject = 4,
    Asset_Num = 5,
}
