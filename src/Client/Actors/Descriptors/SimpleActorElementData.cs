using QUON.Resource;

/// <summary>A character made from one whole-model template.</summary>
public class SimpleActorElementData : ActorResDataBase
{
    private const string EcsModel = "infantry_common_01";

    public bool hasConvertedToEcs;
    public string? mMeshName;
    public string? mAnimController;
    /// <summary>The flag color of a baked model.</summary>
    public Color color;
    public Color dissolvecolor;

    public SimpleActorElementData(string? meshName)
    {
        mMeshName = meshName;
        assembleType = EAssembleType.SimpleCharacter;
        hasConvertedToEcs = meshName == EcsModel;
    }

    /// <summary>The resource key of the model template.</summary>
    public string? mesh
    {
        get => mMeshName;
        set => mMeshName = value;
    }

    /// <summary>The folder of the clips for dynamic animation. When empty, <see cref="mesh"/> is used.</summary>
    public string? animController
    {
        get => mAnimController;
        set => mAnimController = value;
    }
}
