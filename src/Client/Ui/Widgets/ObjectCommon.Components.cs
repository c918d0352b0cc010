using Engine.Scene;
using Engine.Ui;

public static partial class ObjectCommon
{
    public static T? GetOrAddComponent<T>(SceneObject? sceneObject) where T : Component =>
        sceneObject == null ? null : sceneObject.Get<T>() ?? sceneObject.Add<T>();

    public static T? GetChildComponent<T>(SceneObject? go, string? name) where T : class => TransOf(go, name).OrNull()?.SceneObject.Get<T>();

    /// <summary>Gets or adds a component on the child at a path; null when the path is empty or not found.</summary>
    public static T? AddChildComponent<T>(SceneObject? go, string? name) where T : Component => GetOrAddComponent<T>(TransOf(go, name).OrNull()?.SceneObject);

    /// <summary>Gets or adds a component on the child at a path, or on the object itself when the path is empty.</summary>
    public static T? GetChildComponentAddIfNotExist<T>(SceneObject? go, string? name) where T : Component => GetOrAddComponent<T>(GetChild(go, name));

    /// <summary>All components of a type on the child at a path, or on the object itself when the path is empty.</summary>
    public static T[]? GetComponents<T>(Transform? trans, string? name) where T : class =>
        (string.IsNullOrEmpty(name) ? trans : GetTransChild(trans, name)).OrNull()?.SceneObject.GetAll<T>();

    public static Label? GetChildText(SceneObject? go, string? name) => GetChildComponent<Label>(go, name);

    public static UITexture? GetChildUITexture(SceneObject? go, string? name) => GetChildComponent<UITexture>(go, name);

    public static TextField? GetChildUIInput(SceneObject? go, string? name) => GetChildComponent<TextField>(go, name);

    public static Toggle? GetChildUIToggle(SceneObject? go, string? name) => GetChildComponent<Toggle>(go, name);

    public static Toggle? GetChildToggle(SceneObject? go, string? name) => GetChildComponent<Toggle>(go, name);

    public static Button? GetChildUIButton(SceneObject? go, string? name) => GetChildComponent<Button>(go, name);

    public static SpriteImage? GetChildUISprite(SceneObject? go, string? name) => GetChildComponent<SpriteImage>(go, name);

    public static UIIcon? GetRenderTextureAtlasIcon(SceneObject? go, string? name) => GetChildComponent<UIIcon>(go, name);

    private static Transform? TransOf(SceneObject? go, string? name) => GetTransChild(go.OrNull()?.Transform, name);
}
