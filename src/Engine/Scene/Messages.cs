using Engine.Application;

namespace Engine.Scene;

/// <summary>Calls from outside the scene, such as the native side's, to an object known by name.</summary>
public static class Messages
{
    /// <summary>Calls a method of the object of that name in the next frame, in one order with posted work. Without such an object nothing happens.</summary>
    public static void Send(string objectName, string method, string text) =>
        MainThread.Post(() => SceneObject.Find(objectName)?.Call(method, text));
}
