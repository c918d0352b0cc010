/// <summary>
/// Wraps the framework check; the attribute carries non-null knowledge to callers.
/// </summary>
public static class StringUtil
{
    public static bool IsNullOrEmpty([NotNullWhen(false)] string? str) => string.IsNullOrEmpty(str);
}
