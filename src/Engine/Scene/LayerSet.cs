using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Scene;

/// <summary>Some of the 32 layers, a bit for each.</summary>
/// <param name="Bits">The bit of layer 0 is the lowest.</param>
[JsonConverter(typeof(Converter))]
public record struct LayerSet(int Bits)
{
    /// <summary>The bits; that of layer 0 is the lowest.</summary>
    public int Bits = Bits;

    /// <summary>Every layer.</summary>
    public static LayerSet All => new(-1);

    /// <summary>The layers of these names; unknown ones are left out.</summary>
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

    /// <summary>Whether a layer is among them.</summary>
    public readonly bool Has(int layer) => (Bits & 1 << layer) != 0;

    /// <summary>A plain number in JSON.</summary>
    private sealed class Converter : JsonConverter<LayerSet>
    {
        public override LayerSet Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) => new(reader.GetInt32());

        public override void Write(Utf8JsonWriter writer, LayerSet value, JsonSerializerOptions options) => writer.WriteNumberValue(value.Bits);
    }
}
