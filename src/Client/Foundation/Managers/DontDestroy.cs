using Engine.Scene;

/// <summary>Keeps its scene object alive across scene loads.</summary>
public class DontDestroy : StageBehaviour
{
    protected override void OnCreated() => SceneObject.KeepAcrossScenes();
}
