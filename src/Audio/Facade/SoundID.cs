using System.Text.Json;
using System.Text.Json.Serialization;

namespace Tovin.NuvoAudio;

/// <summary>The name of a sound, compared as case-sensitive ordinal text. Content writes it as a plain string.</summary>
[JsonConverter(typeof(Converter))]
public readonly struct SoundID(string? id) : IEquatable<SoundID>, IComparable<SoundID>, IEqualityComparer<SoundID>, IComparer<SoundID>
{
    public static SoundID Invalid => new("");

    /// <summary>Null and empty both name no sound, but are not equal to each other.</summary>
    public string? ID { get; } = id;

    internal bool IsEmpty => string.IsNullOrEmpty(ID);

    public static implicit operator SoundID(string? id) => new(id);

    public static implicit operator string?(SoundID id) => id.ID;

    public bool Equals(SoundID other) => ID == other.ID;

    public override bool Equals(object? obj) => obj is SoundID other && Equals(other);

    public override int GetHashCode() => ID?.GetHashCode() ?? 0;

    public override string ToString() => ID ?? "";

    public int CompareTo(SoundID other) => string.CompareOrdinal(ID, other.ID);

    public bool Equals(SoundID x, SoundID y) => x.Equals(y);

    public int GetHashCode(SoundID obj) => obj.GetHashCode();

    public int Compare(SoundID x, SoundID y) => x.CompareTo(y);

    internal sealed class Converter : JsonConverter<SoundID>
    {
        public override SoundID Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => reader.GetString();

        public override void Write(Utf8JsonWriter writer, SoundID value, JsonSerializerOptions options) => writer.WriteStringValue(value.ID);
    }
}
