using Engine.Scene;

/// <summary>Keeps its object across scenes.</summary>
public class DontDestroy : StageBehaviour
{
    protected override void OnCreated() => SceneObject.KeepAcrossScenes();
}
