using Engine.Application;
using Engine.Graphics;
using Engine.Text;

namespace Engine.Ui;

/// <summary>Shows a text.</summary>
public class Label : UiGraphic
{
    private string text = "";
    private Font? font;
    private int fontSize = 14;
    private TextStyle style;
    private TextAnchor anchor;
    private TextOverflow horizontal, vertical;
    private bool markup = true;

    /// <summary>The text.</summary>
    [AllowNull]
    public virtual string Text { get => text; set => Change(ref text, value ?? ""); }

    /// <summary>The letters' design; the default font until set.</summary>
    [AllowNull]
    public Font Font { get => font == null ? Font.Default : font; set => Change(ref font, value); }

    /// <summary>The letters' height.</summary>
    public int FontSize { get => fontSize; set => Change(ref fontSize, value); }

    /// <summary>Bold, italic, both or neither.</summary>
    public TextStyle Style { get => style; set => Change(ref style, value); }

    /// <summary>Where in the rectangle the text stands.</summary>
    public TextAnchor Anchor { get => anchor; set => Change(ref anchor, value); }

    /// <summary>What happens at the right edge.</summary>
    public TextOverflow Horizontal { get => horizontal; set => Change(ref horizontal, value); }

    /// <summary>What happens at the bottom edge.</summary>
    public TextOverflow Vertical { get => vertical; set => Change(ref vertical, value); }

    /// <summary>Whether tags in the text change its look.</summary>
    public bool Markup { get => markup; set => Change(ref markup, value); }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public virtual float PreferredWidth => Generator.PreferredWidth(Text, Settings());

    /// <summary>The height of all lines at the present width.</summary>
    public virtual float PreferredHeight => Generator.PreferredHeight(Text, Settings(), Rectangle.Size.X);

    /// <summary>What lays out the text that is shown.</summary>
    public TextGenerator Generator { get; } = new();

    /// <inheritdoc/>
    public override Texture MainTexture => Module<FontLibrary>.Current.Atlas.Texture;

    /// <summary>How the text is laid out on this canvas.</summary>
    public TextSettings Settings() => new()
    {
        Font = Font,
        Size = fontSize,
        Style = style,
        Anchor = anchor,
        Horizontal = horizontal,
        Vertical = vertical,
        Markup = markup,
        Scale = Canvas?.Scale ?? 1,
        Color = Color,
        Pivot = Rectangle.Pivot,
    };

    /// <inheritdoc/>
    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        Generator.Generate(Text, Settings(), Rectangle.Size);
        ReadOnlySpan<UiVertex> vertices = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Generator.Vertices);
        Span<UiVertex> nothing = stackalloc UiVertex[4];
        nothing.Clear();
        for (int i = 0; i < Generator.Quads.Count; i++)
        {
            int quad = Generator.Quads[i];
            if (i < Generator.Characters.Count)
                nothing.Fill(new UiVertex { Position = new(Generator.Characters[i].Cursor, 0) });
            if (quad != TextGenerator.NoLetter)
                buffer.AddQuad(quad >= 0 ? vertices.Slice(quad, 4) : nothing);
        }

        foreach (int quad in Generator.FurtherQuads)
            buffer.AddQuad(vertices.Slice(quad, 4));
        Built?.Invoke();
    }

    /// <summary>Called when the text has been laid out.</summary>
    internal Action? Built { get; set; }

    internal override void Attached()
    {
        base.Attached();
        Drawn.SnapsToPixels = true;
    }

    private void Change<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value))
            return;
        member = value;
        MarkVerticesDirty();
        MarkLayoutDirty();
    }
}
