namespace Tovin.Extension;

public static class NullCheckExtension
{
    /// <summary>The same as <see cref="EngineObjectExtensions.OrNull"/>.</summary>
    public static T? CheckNull<T>(this T? component) where T : Component => component.OrNull();
}
