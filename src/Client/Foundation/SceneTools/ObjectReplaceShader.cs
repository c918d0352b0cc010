using Engine.Scene;

public static class ObjectReplaceShader
{
    /// <summary>Does nothing: shaders loaded from bundles need no rebinding in this engine.</summary>
    public static void ResetAllShader(SceneObject? go) { }
}
