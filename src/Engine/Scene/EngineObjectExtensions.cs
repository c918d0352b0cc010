namespace Engine.Scene;

public static class EngineObjectExtensions
{
    /// <summary>The object, or null if it is destroyed. Put it before <c>?.</c>, <c>??</c> and patterns, which don't detect destruction.</summary>
    public static T? OrNull<T>(this T? value) where T : EngineObject => value is null || value.IsPendingDestroy ? null : value;
}
