using Engine.Assets;

namespace Engine.Rendering;

/// <summary>Maps a camera's pipeline index to its pipeline: index 2 uses the one named "pipeline2".</summary>
internal sealed class Pipelines(ResourceFolder resources)
{
    private const string Prefix = "pipeline";

    private readonly List<(int Index, Pipeline Pipeline)> loaded = [];
    private readonly HashSet<int> searched = [];

    /// <summary>The pipeline that was loaded last among those that still exist; without any, the built-in one or null.</summary>
    public Pipeline? Of(int index)
    {
        for (int i = loaded.Count - 1; i >= 0; i--)
        {
            if (loaded[i].Index == index && loaded[i].Pipeline != null)
                return loaded[i].Pipeline;
        }

        return searched.Add(index) ? (Pipeline?)resources.Load(typeof(Pipeline), Prefix + index) : null;
    }

    /// <summary>Registers a pipeline under the index in its name. True if it takes the place of another, which returns once this one is destroyed.</summary>
    public bool Register(Pipeline pipeline)
    {
        if (!pipeline.Name.StartsWith(Prefix, StringComparison.Ordinal) || !int.TryParse(pipeline.Name.AsSpan(Prefix.Length), out int index))
            return false;
        Pipeline? before = loaded.FindLast(entry => entry.Index == index && entry.Pipeline != null).Pipeline;
        loaded.Add((index, pipeline));
        if (before == null)
            return false;
        before.Withdraw();
        return true;
    }

    public void Remove(Pipeline pipeline)
    {
        for (int i = loaded.Count - 1; i >= 0; i--)
        {
            if (!ReferenceEquals(loaded[i].Pipeline, pipeline))
                continue;
            searched.Remove(loaded[i].Index);
            loaded.RemoveAt(i);
        }
    }
}
