using Engine.Assets;
using Engine.Scene;

namespace Client.Tests.Resources;

/// <summary>A data object of the test content.</summary>
public sealed class Card : DataObject
{
    public int Value;
    public TextAsset? Note;
    public Card? Next;

    /// <summary>The JSON source of a card.</summary>
    public static string Source(int value, string? note = null, string? next = null) =>
        $$"""{ "type": "{{typeof(Card).FullName}}", "fields": { "Value": {{value}}, "Note": {{Text(note)}}, "Next": {{Text(next)}} } }""";

    private static string Text(string? reference) => reference == null ? "null" : $"\"{reference}\"";
}
