using System.Text.Json;

namespace Engine.Assets;

/// <summary>Parses JSON content files.</summary>
internal static class StoredDocument
{
    /// <summary>Parses the file and declares its "@path" references as dependencies. Callable on any thread.</summary>
    public static JsonElement Decode(AssetFile file)
    {
        var reader = new Utf8JsonReader(TextAsset.StripBom(file.Bytes));
        JsonElement root = JsonElement.ParseValue(ref reader);
        if (reader.Read())
            throw new JsonException("The file contains more than one JSON value.");
        Expect(file, root);
        return root;
    }

    private static void Expect(AssetFile file, JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.String when value.GetString() is ['@', _, ..] reference:
                file.Expect(reference);
                break;
            case JsonValueKind.Array:
                foreach (JsonElement item in value.EnumerateArray())
                    Expect(file, item);
                break;
            case JsonValueKind.Object:
                foreach (JsonProperty member in value.EnumerateObject())
                    Expect(file, member.Value);
                break;
        }
    }
}
