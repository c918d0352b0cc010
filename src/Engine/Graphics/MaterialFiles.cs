using System.Text.Json;
using Engine.Application;
using Engine.Assets;

namespace Engine.Graphics;

/// <summary>Reads .material files, and the property values that .shader files write in the same way.</summary>
internal static class MaterialFiles
{
    public static Material Make(AssetFile file, JsonElement root)
    {
        file.ExpectOnly(root, "shader", "values", "keywords", "queue", "blended", "doubleSided", "off");
        string name = root.GetProperty("shader").GetString()!;
        Shader shader = (name[0] is '@' or '!' ? file.Refer<Shader>(name) : Shader.Find(name))
            ?? throw new InvalidDataException($"There is no shader \"{name}\".");
        var material = new Material(shader) { IsBlended = IsTrue(root, "blended"), IsDoubleSided = IsTrue(root, "doubleSided") };
        if (root.TryGetProperty("queue", out JsonElement queue))
            material.Queue = queue.GetInt32();
        foreach (JsonElement keyword in List(root, "keywords"))
            material.SetKeyword(keyword.GetString()!, on: true);
        foreach (JsonElement tag in List(root, "off"))
            material.SetPass(tag.GetString()!, on: false);
        if (root.TryGetProperty("values", out JsonElement values))
        {
            foreach (JsonProperty value in values.EnumerateObject())
            {
                if (!shader.Reads(value.Name))
                    file.Report($"The shader {shader.Name} has no property \"{value.Name}\".");
                SetValue(material.Values, file, value.Name, value.Value);
            }
        }

        return material;
    }

    /// <summary>
    /// Sets a property from JSON: a number, two to four numbers, a row-major matrix of 16,
    /// or a texture, given as a reference or as "white", "black", "gray" or "clear".
    /// </summary>
    public static void SetValue(PropertyValues values, AssetFile file, string name, JsonElement value)
    {
        int id = Shader.Property(name);
        switch (value.ValueKind)
        {
            case JsonValueKind.Number:
                values.Set(id, value.GetSingle());
                return;
            case JsonValueKind.String:
                string text = value.GetString()!;
                values.Set(id, text is ['@' or '!', ..] ? file.Refer<Texture>(text) : Module<GraphicsState>.Current.SolidTexture(text));
                return;
            case JsonValueKind.Null:
                return;
        }

        float[] numbers = [.. value.EnumerateArray().Select(static number => number.GetSingle())];
        if (numbers.Length == 16)
        {
            Matrix4 matrix = default;
            for (int i = 0; i < 16; i++)
                matrix[i / 4, i % 4] = numbers[i];
            values.Set(id, matrix);
        }
        else
        {
            // A colour without alpha is opaque.
            Vector4 vector = new(0, 0, 0, numbers.Length == 3 ? 1 : 0);
            for (int i = 0; i < Math.Min(4, numbers.Length); i++)
                vector[i] = numbers[i];
            values.Set(id, vector);
        }
    }

    private static bool IsTrue(JsonElement root, string name) => root.TryGetProperty(name, out JsonElement value) && value.GetBoolean();

    private static IEnumerable<JsonElement> List(JsonElement root, string name) =>
        root.TryGetProperty(name, out JsonElement list) ? list.EnumerateArray() : [];
}
