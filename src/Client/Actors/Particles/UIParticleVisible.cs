/// <summary>Hides and shows the particle effects of whole panel layers.</summary>
public class UIParticleVisible : SingletonBase<UIParticleVisible>
{
    private readonly Dictionary<int, List<UIParticleController>> effects = [];
    private readonly Dictionary<int, int> changes = [];

    public void AddUIParticle(UIParticleController controller)
    {
        ArgumentNullException.ThrowIfNull(controller);
        if (controller.uiLayer == PanelLayerInfo.UNVALID_LAYER)
            return;
        if (!effects.TryGetValue(controller.uiLayer, out List<UIParticleController>? list))
            effects.Add(controller.uiLayer, list = []);
        if (!list.Contains(controller))
            list.Add(controller);
    }

    public void RemoveUIParticle(UIParticleController controller)
    {
        ArgumentNullException.ThrowIfNull(controller);
        if (effects.TryGetValue(controller.uiLayer, out List<UIParticleController>? list))
            list.Remove(controller);
    }

    /// <summary>Queues moving a panel layer's effects to a render layer; <see cref="DealUIParticle"/> applies the change.</summary>
    public void SetUIParticleShowFlag(int uiLayer, int layer) => changes[uiLayer] = layer;

    public void DealUIParticle()
    {
        foreach ((int uiLayer, int layer) in changes)
        {
            if (!effects.TryGetValue(uiLayer, out List<UIParticleController>? list))
                continue;
            foreach (UIParticleController controller in list)
            {
                if (controller != null)
                    controller.ChangeLayer(layer);
            }
        }

        changes.Clear();
    }
}
