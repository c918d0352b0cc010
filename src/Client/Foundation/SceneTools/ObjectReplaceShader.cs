using Engine.Scene;

public static class ObjectReplaceShader
{
    /// <summary>Does nothing: loaded shaders need no second look here.</summary>
    public static void ResetAllShader(SceneObject? go) { }
}
