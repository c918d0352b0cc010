using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Excludes its object's renderer from batching by giving it a property block.</summary>
public class BreakSRPBatcher : StageBehaviour
{
    private static readonly PropertyBlock _mpb = new();

    private Renderer? renderer;

    protected override void OnStarted()
    {
        renderer = SceneObject.Get<Renderer>();
        if (renderer == null)
            return;
        _mpb.Clear();
        renderer.ReadBlock(_mpb);
        renderer.WriteBlock(_mpb);
    }
}
