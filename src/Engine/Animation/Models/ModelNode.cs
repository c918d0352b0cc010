namespace Engine.Animation;

/// <summary>A bone, an empty or a mesh object of a <see cref="ModelFile"/>.</summary>
public sealed class ModelNode(string name, string sourceName, ModelNode? parent, BonePose pose)
{
    /// <summary>The name by which clips find it. A node that is no joint gets a number when its name is taken.</summary>
    public string Name => name;

    /// <summary>The name as the file has it.</summary>
    public string SourceName => sourceName;

    /// <summary>Null at the top of the scene.</summary>
    public ModelNode? Parent => parent;

    /// <summary>The rest pose relative to the parent.</summary>
    public BonePose Pose => pose;

    /// <summary>What the node shows: one mesh per material.</summary>
    public IReadOnlyList<ModelMesh> Meshes { get; internal set; } = [];

    /// <summary>From the node's space to the model's, in the rest pose.</summary>
    public Matrix4 RestMatrix { get; } = parent == null ? pose.Matrix : parent.RestMatrix * pose.Matrix;
}
