using System.Text.Json.Nodes;
using Engine.Animation;

namespace Builder.Models;

/// <summary>A recipe with its names resolved in the model. An unknown name throws <see cref="ContentException"/>.</summary>
internal sealed class ModelSelection
{
    private readonly string path;
    private readonly string modelPath;
    private readonly Dictionary<ModelNode, string> tags;

    public ModelSelection(string path, ModelRecipe recipe, string modelPath, ModelFile model)
    {
        this.path = path;
        this.modelPath = modelPath;
        Recipe = recipe;
        Model = model;
        List<ModelNode> withMeshes = [.. model.Nodes.Where(node => node.Meshes.Count > 0)];
        MeshNodes = recipe.Kind == ModelKind.Skeleton ? []
            : recipe.Meshes?.Distinct().Select(name => Find("mesh", name, withMeshes, node => node.SourceName)).ToList() ?? withMeshes;
        if (recipe.AttachPoints.ContainsKey(EStickBone.MaxCount))
            throw Error($"{EStickBone.MaxCount} is not an attach point");
        AttachPoints = [.. Enumerable.Range(0, (int)EStickBone.MaxCount).Select(i => NodeOrNull(recipe.AttachPoints.GetValueOrDefault((EStickBone)i)))];
        // A bone may share its name with a mesh; tags are mostly meant for the mesh.
        tags = recipe.Tags.ToDictionary(tag => Find("node", tag.Key, withMeshes.Concat(model.Nodes), node => node.SourceName), tag => tag.Value);
    }

    public ModelRecipe Recipe { get; }

    public ModelFile Model { get; }

    /// <summary>The nodes whose meshes go into the template.</summary>
    public IReadOnlyList<ModelNode> MeshNodes { get; }

    /// <summary>Indexed by <see cref="EStickBone"/>.</summary>
    public ModelNode?[] AttachPoints { get; }

    /// <summary>The path of a generated file beside the recipe: its name followed by a suffix.</summary>
    public string OutputPath(string suffix) => path[..^ModelRecipe.Extension.Length] + suffix;

    /// <summary>The reference to a mesh, material or texture of the .glb.</summary>
    public string PartReference(string name) => $"@{modelPath}#{name}";

    public ModelNode? NodeOrNull(string? name) =>
        name == null ? null : Find("node", name, Model.Nodes.OrderBy(node => node.Meshes.Count > 0), node => node.SourceName);

    public ModelClip Clip(string name) => Find("clip", name, Model.Clips, clip => clip.Name);

    /// <summary>An object of a template with the node's name and tag.</summary>
    public JsonObject ObjectFor(ModelNode node, BonePose pose)
    {
        JsonObject result = TemplateJson.Object(node.Name, pose);
        if (tags.TryGetValue(node, out string? tag))
            result["tag"] = tag;
        return result;
    }

    public string Describe(string problem) => $"{path}: {problem}.";

    public ContentException Error(string problem) => new(Describe(problem));

    private T Find<T>(string kind, string name, IEnumerable<T> candidates, Func<T, string> nameOf) where T : class =>
        candidates.FirstOrDefault(candidate => nameOf(candidate) == name)
        ?? throw Error($"{modelPath} has no {kind} named \"{name}\" (it has {string.Join(", ", candidates.Select(nameOf).Distinct())})");
}
