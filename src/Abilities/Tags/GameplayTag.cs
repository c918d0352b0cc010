using System.Text.Json;
using System.Text.Json.Serialization;

namespace GAS.Runtime;

/// <summary>A hierarchical label such as "State.Debuff.Stun", which also matches its ancestors "State.Debuff" and "State".</summary>
[JsonConverter(typeof(Converter))]
public readonly struct GameplayTag : IEquatable<GameplayTag>
{
    private readonly string? name, shortName;
    private readonly int hashCode;

    // Ordered from the root down. Null in a default-constructed tag.
    private readonly int[]? ancestorHashCodes;
    private readonly string[]? ancestorNames;

    public GameplayTag(string name)
    {
        ArgumentNullException.ThrowIfNull(name);
        this.name = name;
        hashCode = TagHash.Of(name);
        string[] segments = name.Split('.');
        shortName = segments[^1];
        ancestorNames = new string[segments.Length - 1];
        ancestorHashCodes = new int[segments.Length - 1];
        for (int i = 0; i < ancestorNames.Length; i++)
        {
            ancestorNames[i] = string.Join('.', segments, 0, i + 1);
            ancestorHashCodes[i] = TagHash.Of(ancestorNames[i]);
        }
    }

    public string Name => name ?? "";

    /// <summary>The last part of the name.</summary>
    public string ShortName => shortName ?? "";

    public int HashCode => hashCode;

    public string[] AncestorNames => ancestorNames ?? [];

    public int[] AncestorHashCodes => ancestorHashCodes ?? [];

    /// <summary>True if the tag has no parent.</summary>
    public bool Root => ancestorHashCodes is not { Length: > 0 };

    public static bool operator ==(GameplayTag a, GameplayTag b) => a.hashCode == b.hashCode;

    public static bool operator !=(GameplayTag a, GameplayTag b) => a.hashCode != b.hashCode;

    /// <summary>True if this tag equals <paramref name="tag"/> or is a descendant of it.</summary>
    public bool HasTag(GameplayTag tag) => hashCode == tag.hashCode || HasAncestor(tag.hashCode);

    /// <summary>Despite the name, true if <paramref name="other"/> is a descendant of this tag.</summary>
    public bool IsDescendantOf(GameplayTag other) => other.HasAncestor(hashCode);

    public bool Equals(GameplayTag other) => hashCode == other.hashCode;

    public override bool Equals(object? obj) => obj is GameplayTag other && hashCode == other.hashCode;

    public override int GetHashCode() => hashCode;

    public override string ToString() => Name;

    private bool HasAncestor(int hash)
    {
        if (ancestorHashCodes != null)
        {
            foreach (int ancestor in ancestorHashCodes)
            {
                if (ancestor == hash)
                    return true;
            }
        }

        return false;
    }

    /// <summary>Serializes a tag as its name.</summary>
    private sealed class Converter : JsonConverter<GameplayTag>
    {
        public override GameplayTag Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.GetString() is { Length: > 0 } name ? new GameplayTag(name) : default;

        public override void Write(Utf8JsonWriter writer, GameplayTag value, JsonSerializerOptions options) => writer.WriteStringValue(value.Name);
    }
}
