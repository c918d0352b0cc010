using Engine.Application;

/// <summary>A list of shadow controllers for the game's own use; the client neither fills nor reads it.</summary>
public sealed class ShadowCameraManager
{
    private static ShadowCameraManager? instance;

    private readonly List<UniqueShadowController> cameras = [];

    static ShadowCameraManager() => App.Ended += static () => instance = null;

    public static ShadowCameraManager Instance => instance ??= new();

    public IReadOnlyList<UniqueShadowController> CameraList => cameras;

    /// <summary>Appends the controller unless it is listed already.</summary>
    public void AddCamera(UniqueShadowController cam)
    {
        if (!cameras.Contains(cam))
            cameras.Add(cam);
    }

    public void RemoveCamera(UniqueShadowController cam) => cameras.Remove(cam);
}
