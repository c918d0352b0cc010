using System.Text.Json;

namespace Engine.Assets;

/// <summary>Parses JSON content files.</summary>
internal static class StoredDocument
{
    public static JsonElement Parse(byte[] bytes)
    {
        var reader = new Utf8JsonReader(TextAsset.StripBom(bytes));
        JsonElement root = JsonElement.ParseValue(ref reader);
        if (reader.Read())
            throw new JsonException("The file contains more than one JSON value.");
        return root;
    }

    /// <summary>Declares the "@path" references below <paramref name="value"/> as dependencies, and returns it. Callable on any thread.</summary>
    public static JsonElement ExpectReferences(AssetFile file, JsonElement value)
    {
        switch (value.ValueKind)
        {
            case JsonValueKind.String when value.GetString() is ['@', _, ..] reference:
                file.Expect(reference);
                break;
            case JsonValueKind.Array:
                foreach (JsonElement item in value.EnumerateArray())
                    ExpectReferences(file, item);
                break;
            case JsonValueKind.Object:
                foreach (JsonProperty member in value.EnumerateObject())
                    ExpectReferences(file, member.Value);
                break;
        }

        return value;
    }
}
