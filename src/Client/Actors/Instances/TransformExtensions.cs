using Engine.Scene;

namespace QUON.Common;

internal static class TransformExtensions
{
    /// <summary>Whether this transform is the other one or lies somewhere below it.</summary>
    public static bool IsBelow(this Transform transform, Transform other)
    {
        Transform? t = transform;
        while (t is not null && !ReferenceEquals(t, other))
            t = t.Parent;
        return t is not null;
    }
}
