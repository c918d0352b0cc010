using Engine.Text;

namespace Engine.Ui;

/// <summary>Shows a text.</summary>
public class Label : UiGraphic
{
    /// <summary>The text.</summary>
    public virtual string Text { get; set; } = "";
    /// <summary>The letters' design; the default font until set.</summary>
    public Font? Font { get; set; }
    /// <summary>The letters' height.</summary>
    public int FontSize { get; set; } = 14;
    /// <summary>Bold, italic, both or neither.</summary>
    public TextStyle Style { get; set; }
    /// <summary>Where in the rectangle the text stands.</summary>
    public TextAnchor Anchor { get; set; }
    /// <summary>What happens at the right edge.</summary>
    public TextOverflow Horizontal { get; set; }
    /// <summary>What happens at the bottom edge.</summary>
    public TextOverflow Vertical { get; set; }
    /// <summary>Whether tags in the text change its look.</summary>
    public bool Markup { get; set; } = true;
    /// <summary>The width of the longest line when nothing wraps.</summary>
    public virtual float PreferredWidth => 0;
    /// <summary>The height of all lines at the present width.</summary>
    public virtual float PreferredHeight => 0;
    /// <summary>What lays out the text that is shown.</summary>
    public TextGenerator Generator { get; } = new();

    /// <summary>How the text is laid out on this canvas.</summary>
    public TextSettings Settings() => default;
}
