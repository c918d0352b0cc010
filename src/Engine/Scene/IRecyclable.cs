namespace Engine.Scene;

/// <summary>Implemented by components with state that cloning doesn't copy, so that <see cref="SceneObject.Recycle"/> can have it reset.</summary>
public interface IRecyclable
{
    /// <summary>Called on the inactive clone once its stored values are the template's again. Exceptions are logged.</summary>
    void Recycled();
}
