namespace Engine.Animation;

/// <summary>A bone, an empty or a mesh object of a <see cref="ModelFile"/>.</summary>
public sealed class ModelNode(string name, string sourceName, ModelNode? parent, BonePose pose)
{
    /// <summary>The name by which clips find this node. Duplicates get a number appended, except for joints.</summary>
    public string Name => name;

    /// <summary>The original name in the file.</summary>
    public string SourceName => sourceName;

    /// <summary>Null for a root node of the scene.</summary>
    public ModelNode? Parent => parent;

    /// <summary>The rest pose relative to the parent.</summary>
    public BonePose Pose => pose;

    /// <summary>The node's meshes, one per material.</summary>
    public IReadOnlyList<ModelMesh> Meshes { get; internal set; } = [];

    /// <summary>The node-to-model matrix in the rest pose.</summary>
    public Matrix4 RestMatrix { get; } = parent == null ? pose.Matrix : parent.RestMatrix * pose.Matrix;
}
