namespace Engine.Text;

/// <summary>Lays out texts: lines, places of letters, and the quads to draw.</summary>
public sealed class TextGenerator
{
    /// <summary>Four for each letter: top left, top right, bottom right, bottom left.</summary>
    public List<UiVertex> Vertices { get; } = [];

    /// <summary>One for each UTF-16 unit of the lines laid out.</summary>
    public List<CharacterPlace> Characters { get; } = [];

    /// <summary>Fills both lists for a rectangle of a size.</summary>
    public void Generate(string text, in TextSettings settings, Vector2 size) { }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth(string text, in TextSettings settings) => 0;

    /// <summary>The height of all lines in a rectangle of a width.</summary>
    public float PreferredHeight(string text, in TextSettings settings, float width) => 0;
}
