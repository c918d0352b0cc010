namespace QUON.GameUtil.Random;

/// <summary>Randomly seeded generators. For a reproducible sequence use <see cref="QUONRandom"/>.</summary>
public static class BaseRandomHelper
{
    public static System.Random CreateRandom() => new(Guid.NewGuid().GetHashCode());

    /// <summary>A uniformly random element; default for a null or empty list.</summary>
    public static T? Choice<T>(List<T>? list) => list is { Count: > 0 } ? list[CreateRandom().Next(list.Count)] : default;
}
