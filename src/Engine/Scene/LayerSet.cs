using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Scene;

/// <summary>A bit mask over the 32 layers.</summary>
/// <param name="Bits">The mask; the lowest bit is layer 0.</param>
[JsonConverter(typeof(Converter))]
public record struct LayerSet(int Bits)
{
    /// <summary>The mask; the lowest bit is layer 0.</summary>
    public int Bits = Bits;

    /// <summary>Every layer.</summary>
    public static LayerSet All => new(-1);

    /// <summary>Builds a mask from layer names; unknown names are ignored.</summary>
    public static LayerSet Of(params string[] names)
    {
        ArgumentNullException.ThrowIfNull(names);
        int bits = 0;
        foreach (string name in names)
        {
            int layer = Layers.Number(name);
            if (layer >= 0)
                bits |= 1 << layer;
        }

        return new(bits);
    }

    /// <summary>Whether the mask includes the layer.</summary>
    public readonly bool Has(int layer) => (Bits & 1 << layer) != 0;

    /// <summary>Serializes the mask as a plain JSON number.</summary>
    private sealed class Converter : JsonConverter<LayerSet>
    {
        public override LayerSet Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => new(reader.GetInt32());

        public override void Write(Utf8JsonWriter writer, LayerSet value, JsonSerializerOptions options) => writer.WriteNumberValue(value.Bits);
    }
}
