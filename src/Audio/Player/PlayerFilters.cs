namespace Tovin.NuvoAudio.Runtime;

/// <summary>The filter components and the sample reader that a play has added to its player's scene object.</summary>
internal sealed class PlayerFilters(AudioPlayer player)
{
    private readonly List<AddedEffect> addedEffects = [];
    private AudioFilterReader? reader;

    public bool IsEmpty => addedEffects.Count == 0;

    public bool Contains<TFilter>() => addedEffects.Exists(static added => added.Component is TFilter);

    /// <summary>Returns the filter's proxy; null when that is no <typeparamref name="TProxy"/>.</summary>
    public TProxy? Add<TFilter, TProxy>() where TFilter : Component where TProxy : class
    {
        TFilter filter = player.SceneObject.Add<TFilter>();
        IAudioEffectModifier? proxy = Utility.CreateAudioEffectProxy(filter);
        addedEffects.Add(new AddedEffect(filter, proxy));
        return proxy as TProxy;
    }

    public void Remove<TFilter>()
    {
        int index = addedEffects.FindLastIndex(static added => added.Component is TFilter);
        if (index < 0)
            return;
        EngineObject.Destroy(addedEffects[index].Component);
        addedEffects.RemoveAt(index);
    }

    /// <summary>Gives a successor the same filters and moves the proxies there. This player keeps its components for its fade-out.</summary>
    public void CopyTo(PlayerFilters successor)
    {
        foreach (AddedEffect added in addedEffects)
            successor.Adopt(added.Modifier);
    }

    public void SetReader(Action<float[], int>? callback)
    {
        if (reader == null)
            reader = player.SceneObject.Add<AudioFilterReader>();
        reader.SetCallback(callback);
    }

    public void Clear()
    {
        foreach (AddedEffect added in addedEffects)
            EngineObject.Destroy(added.Component);
        addedEffects.Clear();
        if (reader != null)
            SetReader(null);
    }

    private void Adopt(IAudioEffectModifier? proxy)
    {
        if (Utility.GetFilterTypeFromProxy(proxy) is not { } filterType)
            return;
        Component filter = player.SceneObject.Add(filterType);
        proxy!.TransferValueTo(filter);
        addedEffects.Add(new AddedEffect(filter, proxy));
    }

    private readonly record struct AddedEffect(Component Component, IAudioEffectModifier? Modifier);
}
