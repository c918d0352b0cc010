using Engine.Application;

namespace Engine.Scene;

/// <summary>Lets code outside the scene, such as native code, call a scene object by name.</summary>
public static class Messages
{
    /// <summary>Invokes a method on the named active object in the next frame, in order with <see cref="MainThread.Post"/>.</summary>
    /// <remarks>Safe to call from any thread. Does nothing if the object doesn't exist.</remarks>
    public static void Send(string objectName, string method, string text) =>
        MainThread.Post(() => SceneObject.Find(objectName)?.Call(method, text));
}
