using System.Text.Json;
using Engine.Application;
using Engine.Assets;
using Engine.Scene;

namespace Engine.Rendering;

/// <summary>A list of render features. The pipeline named "pipeline0" serves the cameras with pipeline index 0, and so on.</summary>
public sealed class Pipeline : EngineObject
{
    internal Pipeline(string name, RenderFeature[] features)
    {
        (Name, Features) = (name, features);
        foreach (RenderFeature feature in features)
            Callbacks.Run(feature.Begin);
    }

    /// <summary>The features, in file order.</summary>
    public IReadOnlyList<RenderFeature> Features { get; }

    internal static Pipeline Make(AssetFile file, JsonElement root)
    {
        var features = new List<RenderFeature>();
        foreach (JsonElement entry in root.EnumerateArray())
        {
            string name = entry.GetProperty("type").GetString() ?? "";
            if (StoredTypes.Find(name, typeof(RenderFeature)) is not { } type)
            {
                file.Report($"there is no render feature \"{name}\".");
                continue;
            }

            var feature = (RenderFeature)StoredPlan.Of(type).Make();
            file.ExpectOnly(entry, "type", "fields");
            new StoredReader(file).Fill(feature, entry.TryGetProperty("fields", out JsonElement fields) ? fields : default);
            features.Add(feature);
        }

        var pipeline = new Pipeline(file.Name, [.. features]);
        RenderLists lists = Module<RenderLists>.Current;
        if (lists.Pipelines.Register(pipeline))
            lists.TemporaryTargets.DropReleased();
        return pipeline;
    }

    /// <summary>Makes way for another pipeline of the same name.</summary>
    internal void Withdraw()
    {
        foreach (RenderFeature feature in Features)
            feature.Withdraw();
    }

    internal override void Remove()
    {
        if (IsRemoved)
            return;
        base.Remove();
        RenderLists lists = Module<RenderLists>.Current;
        lists.Pipelines.Remove(this);
        foreach (RenderFeature feature in Features)
            Callbacks.Run(feature.End);
        lists.TemporaryTargets.DropReleased();
    }
}
