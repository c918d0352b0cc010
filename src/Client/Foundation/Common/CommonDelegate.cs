/*
 * Declares callback signatures as named types; C# does not convert between delegate types
 * implicitly, so a BoolDelegate variable cannot be passed as an Action of bool.
 */
using Engine.Scene;

/// <summary>Callback types that the whole client shares.</summary>
public static class CommonDelegate
{
    public delegate void VoidDelegate();

    public delegate void BoolDelegate(bool state);

    public delegate void FloatDelegate(float delta);

    public delegate void IntDelegate(int num);

    public delegate void VectorDelegate(Vector2 delta);

    public delegate void ObjectDelegate(SceneObject draggedObject);

    public delegate void KeyCodeDelegate(KeyCode key);

    /// <summary>
    /// Without the params modifier, callers build the array themselves; its elements may be null.
    /// </summary>
    public delegate void ParamDelegate(object?[] args);

    public delegate void SceneDelegate(string loadName, bool success, object?[] args);

    public delegate int DelegateIntVoid();

    public delegate int DelegateIntInt(int i);

    public delegate bool CheckFunc(int dataIndex);
}
