namespace Tovin.Extension;

public static class NullCheckExtension
{
    /// <summary>Turns a destroyed component into a real null, so that <c>?.</c> can be used on it.</summary>
    public static T? CheckNull<T>(this T? component) where T : Component => EngineObject.IsAlive(component) ? component : null;
}
