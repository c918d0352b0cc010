using Engine.Application;
using Engine.Rendering;

/// <summary>The loaded render features of one type. What they share in the process follows the one created last, until that one is unloaded.</summary>
internal sealed class LoadedFeatures<T> where T : RenderFeature
{
    private readonly List<T> features = [];

    public LoadedFeatures() => App.Ended += features.Clear;

    public T? Newest => features.Count > 0 ? features[^1] : null;

    public void Add(T feature) => features.Add(feature);

    public void Remove(T feature) => features.Remove(feature);
}
