using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;

/// <summary>
/// Animates float properties of the renderer on its object. All drivers share one property block, so a renderer also receives
/// the names that other drivers have written.
/// </summary>
public sealed class MaterialValuePropertyDriver : StageBehaviour
{
    private static readonly PropertyBlock block = new();

    public MaterialValuePropertyInfo[]? infos = [];

    private Renderer? render;

    static MaterialValuePropertyDriver() => App.Ended += block.Clear;

    protected override void OnStarted() => render = SceneObject.Get<Renderer>();

    protected override void OnFrame()
    {
        if (infos == null || render == null)
            return;
        foreach (MaterialValuePropertyInfo info in infos)
        {
            if (!info.CanUpdate())
                continue;
            info.UpdateValue(Time.Delta);
            block.Set(info.name, info.value);
            render.WriteBlock(block);
        }
    }
}
