using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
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

    /// <summary>The text to show; null is stored as an empty string.</summary>
    [AllowNull]
    public virtual string Text { get => text; set => Change(ref text, value ?? ""); }

    /// <summary>The font; <see cref="Font.Default"/> unless set.</summary>
    [AllowNull]
    public Font Font { get => font.OrNull() ?? Font.Default; set => Change(ref font, value); }

    /// <summary>The font size in canvas units.</summary>
    public int FontSize { get => fontSize; set => Change(ref fontSize, value); }

    /// <summary>Bold, italic, both or neither.</summary>
    public TextStyle Style { get => style; set => Change(ref style, value); }

    /// <summary>The alignment of the text in the rectangle.</summary>
    public TextAnchor Anchor { get => anchor; set => Change(ref anchor, value); }

    /// <summary>Whether lines wrap at the right edge or run past it.</summary>
    public TextOverflow Horizontal { get => horizontal; set => Change(ref horizontal, value); }

    /// <summary>Whether lines below the bottom edge are dropped or drawn.</summary>
    public TextOverflow Vertical { get => vertical; set => Change(ref vertical, value); }

    /// <summary>Whether markup tags are interpreted instead of shown.</summary>
    public bool Markup { get => markup; set => Change(ref markup, value); }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public virtual float PreferredWidth => Generator.PreferredWidth(Text, Settings());

    /// <summary>The height of all lines at the current width.</summary>
    public virtual float PreferredHeight => Generator.PreferredHeight(Text, Settings(), Rectangle.Size.X);

    /// <summary>The generator that holds the layout from the last mesh rebuild.</summary>
    public TextGenerator Generator { get; } = new();

    /// <inheritdoc/>
    public override Texture MainTexture => Module<FontLibrary>.Current.Atlas.Texture;

    /// <summary>The label's current layout settings, including the canvas scale.</summary>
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
        AddCharacters(buffer);
        Built?.Invoke();
    }

    /// <summary>Adds the quads of the generated layout, with an empty one for each blank and line feed, so that mesh effects can count characters.</summary>
    protected void AddCharacters(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        ReadOnlySpan<UiVertex> vertices = System.Runtime.InteropServices.CollectionsMarshal.AsSpan(Generator.Vertices);
        Span<UiVertex> nothing = stackalloc UiVertex[4];
        nothing.Clear();
        for (int i = 0; i < Generator.Quads.Count; i++)
        {
            int quad = Generator.Quads[i];
            if (i < Generator.Characters.Count)
                nothing.Fill(new UiVertex { Position = new(Generator.Characters[i].Cursor, 0) });
            if (quad != TextGenerator.InsideTag)
                buffer.AddQuad(quad >= 0 ? vertices.Slice(quad, 4) : nothing);
        }

        foreach (int quad in Generator.FurtherQuads)
            buffer.AddQuad(vertices.Slice(quad, 4));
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
