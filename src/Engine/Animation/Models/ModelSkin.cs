namespace Engine.Animation;

/// <summary>The bones that a skinned mesh of a <see cref="ModelFile"/> is bound to.</summary>
public sealed class ModelSkin
{
    /// <summary>The joints, in the order of the vertices' bone indices.</summary>
    public required ModelNode[] Joints { get; init; }

    /// <summary>For each joint, the matrix from mesh space to the joint's space.</summary>
    public required Matrix4[] InverseBindMatrices { get; init; }

    /// <summary>The skeleton's root as the file names it, else the first joint.</summary>
    public required ModelNode Root { get; init; }
}
