using System.Numerics;
using Engine.Animation;
using Engine.Maths;

namespace Builder.Models;

/// <summary>
/// Armatures are often exported with a scale such as 0.01. Attach points cancel it, or everything attached to them would shrink with it.
/// </summary>
internal static class AttachPoint
{
    private const float ScaleTolerance = 0.001f;

    public static bool IsScaled(ModelNode node) => Vector3.Distance(node.RestMatrix.Scale, Vector3.One) > ScaleTolerance;

    /// <summary>The pose of the point relative to its node.</summary>
    public static BonePose PoseOn(ModelNode node)
    {
        Vector3 scale = node.RestMatrix.Scale;
        return IsScaled(node) && scale.X * scale.Y * scale.Z != 0 ? TemplateJson.Identity with { Scale = Vector3.One / scale } : TemplateJson.Identity;
    }

    /// <summary>From the point's space to the model's, in the rest pose.</summary>
    public static Matrix4 RestMatrix(ModelNode node) => node.RestMatrix * PoseOn(node).Matrix;
}
