using Engine.Scene;

/// <summary>Maps canvas sort orders to panel layers.</summary>
public class PanelLayerInfo : StageBehaviour
{
    public const int UNVALID_LAYER = -9000;

    /// <summary>The lowest canvas order of each layer, ascending.</summary>
    public int[] startDepth = [];

    public static PanelLayerInfo? instance { get; private set; }

    /// <summary>The panel layer that contains a canvas order; <see cref="UNVALID_LAYER"/> if the order is below all layers.</summary>
    public static int GetLayerBySortingLayer(int sortingOrder)
    {
        int layer = instance == null ? -1 : Array.FindLastIndex(instance.startDepth, start => start <= sortingOrder);
        return layer < 0 ? UNVALID_LAYER : layer;
    }

    protected override void OnCreated()
    {
        instance = this;
        SceneObject.KeepAcrossScenes();
    }
}
