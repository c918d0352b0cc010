using System.Text.Json.Nodes;
using Engine.Animation;

namespace Builder.Models;

/// <summary>Replaces the ".model" files of a package with the templates that they describe.</summary>
internal sealed class ModelImporter(List<SourceFile> sources, List<string> warnings)
{
    private readonly Dictionary<SourceFile, ModelFile> models = [];
    private readonly FileNames names = new(sources);

    public List<SourceFile> Import() => [.. sources.SelectMany(file => file.Extension == ModelRecipe.Extension ? Import(file) : [file])];

    private List<SourceFile> Import(SourceFile file)
    {
        ModelRecipe recipe = ModelRecipe.Read(file);
        SourceFile source = names.Find(file, recipe.Source.TrimStart('@')) is { Extension: ".glb" } found ? found
            : throw new ContentException($"{file.Path}: its source {recipe.Source} is not a .glb in the package.");
        if (!models.TryGetValue(source, out ModelFile? model))
            models.Add(source, model = AssetCheck.Decode(source, ModelFile.Read));

        var selection = new ModelSelection(file.Path, recipe, source.Path, model);
        if (sources.Exists(other => other.Path.Equals(selection.OutputPath(".template"), StringComparison.OrdinalIgnoreCase)))
            throw selection.Error("it makes a template of the same name, which exists already; rename one of them");
        JsonObject root = TemplateJson.Object(Path.GetFileNameWithoutExtension(file.Path), TemplateJson.Identity);
        List<SourceFile> generated = [];
        if (recipe.Kind == ModelKind.Baked)
            generated = new ModelBaker(selection, warnings).Bake(root);
        else if (recipe.Kind == ModelKind.Part)
            new RigTemplates(selection, root).WritePart();
        else
            new RigTemplates(selection, root).WriteRig();
        foreach (JsonNode? component in recipe.Components)
            root["components"]!.AsArray().Add(component?.DeepClone());
        return [root.ToFile(selection.OutputPath(".template")), .. generated];
    }
}
