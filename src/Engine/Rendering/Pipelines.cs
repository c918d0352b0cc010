using Engine.Assets;

namespace Engine.Rendering;

/// <summary>Maps a camera's pipeline index to its pipeline: index 2 uses the one named "pipeline2".</summary>
internal sealed class Pipelines(ResourceFolder resources)
{
    private readonly Dictionary<int, Pipeline?> known = [];

    public Pipeline? Of(int index)
    {
        if (known.TryGetValue(index, out Pipeline? pipeline) && (pipeline is null || pipeline != null))
            return pipeline;
        return known[index] = (Pipeline?)resources.Load(typeof(Pipeline), NameOf(index));
    }

    /// <summary>Registers a pipeline under the index in its name, replacing an earlier one.</summary>
    public void Register(Pipeline pipeline)
    {
        if (pipeline.Name.StartsWith("pipeline", StringComparison.Ordinal) && int.TryParse(pipeline.Name.AsSpan("pipeline".Length), out int index))
            known[index] = pipeline;
    }

    private static string NameOf(int index) => $"pipeline{index}";
}
