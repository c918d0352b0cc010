using System.Text.Json;
using Engine.Scene;

namespace Engine.Assets;

/// <summary>The asset readers for templates, scenes and data objects.</summary>
internal static class StoredKinds
{
    public static void Register(AssetKinds kinds)
    {
        kinds.AddDocument(".template", Template);
        kinds.AddDocument(".data", Data);
        kinds.AddDocument(".scene", static (file, root) =>
            root.ValueKind == JsonValueKind.Array ? new StoredScene(file, root) : throw new JsonException("A scene must be an array of objects."));
    }

    public static SceneObject Template(AssetFile file, JsonElement root)
    {
        var reader = new StoredReader(file);
        SceneObject template = reader.Tree(root, isTemplate: true);
        if (file.Name.Length > 0)
            template.Name = file.Name;
        file.PublishEarly(template);
        reader.Fill();
        return template;
    }

    public static DataObject Data(AssetFile file, JsonElement root)
    {
        string name = root.GetProperty("type").GetString() ?? "";
        Type type = StoredTypes.Find(name, typeof(DataObject)) ?? throw new JsonException($"There is no data class \"{name}\".");
        DataObject data = DataObject.Make(type);
        data.Name = file.Name;
        file.PublishEarly(data);
        file.ExpectOnly(root, "type", "fields");
        new StoredReader(file).Fill(data, root.TryGetProperty("fields", out JsonElement fields) ? fields : default);
        data.Loaded();
        return data;
    }
}

/// <summary>A parsed scene file, which instantiates its objects each time the scene is entered.</summary>
internal sealed class StoredScene(AssetFile file, JsonElement root) : EngineObject
{
    /// <summary>Creates and populates all objects, then activates them.</summary>
    public void Make()
    {
        var reader = new StoredReader(file);
        var made = new List<SceneObject>();
        foreach (JsonElement item in root.EnumerateArray())
        {
            if (item.ValueKind == JsonValueKind.Object)
                made.Add(reader.Tree(item, isTemplate: false));
            else
                file.Report($"An object was expected: {item.GetRawText()}");
        }

        reader.Fill();
        foreach (SceneObject o in made)
        {
            if (o != null)
                o.ReleaseHold();
        }
    }
}
