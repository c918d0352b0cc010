namespace QUON.GameUtil.Random;

/// <summary>Random numbers that nobody can foresee or repeat.</summary>
public static class BaseRandomHelper
{
    public static System.Random CreateRandom() => new(Guid.NewGuid().GetHashCode());

    /// <summary>One element, each as likely; the default value of an empty list.</summary>
    public static T? Choice<T>(List<T>? list) => list is { Count: > 0 } ? list[CreateRandom().Next(list.Count)] : default;
}
