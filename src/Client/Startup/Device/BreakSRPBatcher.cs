using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>Lets the renderer on its object be drawn by itself, not together with equal ones.</summary>
public class BreakSRPBatcher : StageBehaviour
{
    private static readonly PropertyBlock _mpb = new();

    private Renderer? _renderer;

    protected override void OnStarted()
    {
        _renderer = SceneObject.Get<Renderer>();
        if (_renderer == null)
            return;
        _mpb.Clear();
        _renderer.ReadBlock(_mpb);
        _renderer.WriteBlock(_mpb);
    }
}
