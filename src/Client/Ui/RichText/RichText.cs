using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Text;
using Engine.Ui;

namespace CustomRichText;

/// <summary>
/// A label with inline sprites and links: "&lt;quon=0#24#24&gt;gem&lt;/quon&gt;" shows the sprite "gem" at 24 by 24,
/// "&lt;quon=3#buy#42&gt;here&lt;/quon&gt;" is link 3 with the name "buy" and the parameter "42".
/// </summary>
public class RichText : Label, IPointerClick
{
    private const float UnderlineHeight = 0.15f;

    private static readonly TextGenerator lineGenerator = new();
    private static readonly List<SpriteTagInfo> shown = [];

    /// <summary>The atlases that are searched for sprites, in order. If you set them after the text, call <see cref="UiGraphic.MarkVerticesDirty"/>.</summary>
    public SpriteSheet?[] m_SpriteAtlas = [];
    /// <summary>The graphic that draws each atlas's sprites; created on demand.</summary>
    public SpriteGraphic?[] m_SpriteGraphic = [];
    /// <summary>The vertical offset of sprites from the baseline, as a fraction of the font size.</summary>
    public float DefaultGraphicOffsetYFactor = -0.1f;
    public bool HasHrefClickUnderLine = true;
    /// <summary>The colour of link underlines.</summary>
    public Color HrefClickColor = new(0, 1, 0);
    /// <summary>The offset of link underlines.</summary>
    public Vector3 HrefOffsetPos;
    /// <summary>Invoked for a click on the text that hits no link.</summary>
    public HrefClickEventEmpty? OnHrefClickEventEmpty;

    private readonly TagRewriter tags = new();

    static RichText() => App.Ended += static () =>
    {
        OnHrefClick.Clear();
        s_Canvas = null;
    };

    /// <summary>Raised for a click on a link in any RichText.</summary>
    public static HrefClickEvent OnHrefClick { get; } = new();

    /// <summary>If set, sprite positions are computed with this canvas's scale instead of each text's own transform.</summary>
    public static Canvas? s_Canvas { get; set; }

    public override float PreferredWidth => Generator.PreferredWidth(Output(), Settings());

    public override float PreferredHeight => Generator.PreferredHeight(Output(), Settings(), Rectangle.Rect.Width);

    public void PointerClicked(PointerEvent e)
    {
        ArgumentNullException.ThrowIfNull(e);
        if (tags.Links.Count > 0 && Rectangle.ScreenToLocal(e.Position, e.PressCamera, out Vector2 point))
        {
            foreach (HrefInfo link in tags.Links)
            {
                foreach (Rect box in link.Boxes)
                {
                    if (!box.Contains(point))
                        continue;
                    OnHrefClick.Invoke(link.Id, link.Name, link.Param, new(box.Width, box.Height));
                    return;
                }
            }
        }

        Callbacks.Run(ref OnHrefClickEventEmpty, 0, static (click, _) => click());
    }

    protected override void BuildMesh(VertexBuffer buffer)
    {
        ArgumentNullException.ThrowIfNull(buffer);
        Rect area = Rectangle.Rect;
        Generator.Generate(Output(), Settings(), new(area.Width, area.Height));
        AddCharacters(buffer);
        DrawSprites();
        foreach (HrefInfo link in tags.Links)
            Measure(link);
        if (HasHrefClickUnderLine && tags.Links.Count > 0)
            AddUnderlines(buffer);
    }

    protected override void OnDisabled()
    {
        foreach (SpriteGraphic? graphic in m_SpriteGraphic ?? [])
        {
            if (graphic != null)
                graphic.Drawn.SetMesh(null);
        }

        base.OnDisabled();
    }

    /// <summary>The text that is laid out, without link tags and with a placeholder tag for each sprite.</summary>
    internal string Output()
    {
        m_SpriteAtlas ??= [];
        m_SpriteGraphic ??= [];
        tags.Read(Text, FontSize, m_SpriteAtlas);
        return tags.Output;
    }

    private void DrawSprites()
    {
        for (int i = 0; i < Math.Max(m_SpriteAtlas.Length, m_SpriteGraphic.Length); i++)
        {
            shown.Clear();
            foreach (SpriteTagInfo inline in tags.Sprites)
            {
                if (inline.AtlasIndex == i)
                    shown.Add(inline);
            }

            if (GraphicOf(i, shown.Count > 0) is { } graphic)
                Draw(graphic);
        }
    }

    /// <summary>Gets the graphic for an atlas's sprites, optionally creating it as a child that fills the text's rectangle.</summary>
    private SpriteGraphic? GraphicOf(int atlas, bool create)
    {
        if (atlas < m_SpriteGraphic.Length && m_SpriteGraphic[atlas] != null)
            return m_SpriteGraphic[atlas];
        if (!create)
            return null;
        if (m_SpriteGraphic.Length < m_SpriteAtlas.Length)
            Array.Resize(ref m_SpriteGraphic, m_SpriteAtlas.Length);
        var graphic = new SceneObject(m_SpriteAtlas[atlas]!.Name, Transform) { Layer = SceneObject.Layer }.Add<SpriteGraphic>();
        graphic.m_SpriteAtlas = m_SpriteAtlas[atlas];
        (graphic.Rectangle.AnchorMin, graphic.Rectangle.AnchorMax) = (Vector2.Zero, Vector2.One);
        graphic.Rectangle.SizeDifference = Vector2.Zero;
        return m_SpriteGraphic[atlas] = graphic;
    }

    private void Draw(SpriteGraphic graphic)
    {
        if (shown.Count == 0)
        {
            graphic.Drawn.SetMesh(null);
            return;
        }

        Mesh mesh = graphic.GetMesh();
        if (mesh.Positions.Length != shown.Count * 4)
        {
            mesh.Positions = new Vector3[shown.Count * 4];
            mesh.Uv = new Vector2[shown.Count * 4];
            mesh.Colors = new Color32[shown.Count * 4];
            mesh.Triangles = new int[shown.Count * 6];
            for (int i = 0; i < shown.Count; i++)
                ((ReadOnlySpan<int>)[i * 4, i * 4 + 1, i * 4 + 2, i * 4, i * 4 + 2, i * 4 + 3]).CopyTo(mesh.Triangles.AsSpan(i * 6));
        }

        // The text's colour only fades a sprite, as it does an emoji.
        Array.Fill(mesh.Colors, (Color.White with { A = Color.A }).To32());
        Vector3 origin = s_Canvas == null
            ? graphic.Transform.ToLocal(Transform.Position)
            : (Transform.Position - graphic.Transform.Position) / s_Canvas.Transform.LocalScale;
        for (int i = 0; i < shown.Count; i++)
        {
            Place(shown[i], origin, mesh.Positions.AsSpan(i * 4));
            Vector4 uv = shown[i].Sprite.Uv;
            ((ReadOnlySpan<Vector2>)[new(uv.X, uv.W), new(uv.Z, uv.W), new(uv.Z, uv.Y), new(uv.X, uv.Y)]).CopyTo(mesh.Uv.AsSpan(i * 4));
        }

        graphic.SetSprite(shown[^1].Sprite);
        graphic.Drawn.SetMesh(mesh);
        graphic.UpdateMaterial();
    }

    /// <summary>Writes a sprite's corners clockwise from the top left; collapses them to a point if the text was truncated before it.</summary>
    private void Place(in SpriteTagInfo inline, Vector3 origin, Span<Vector3> corners)
    {
        corners[..4].Fill(origin);
        if (inline.StartIndex >= Generator.Characters.Count)
            return;
        Vector2 cursor = Generator.Characters[inline.StartIndex].Cursor;
        float left = cursor.X, right = left + inline.Size.X, bottom = cursor.Y + DefaultGraphicOffsetYFactor * FontSize, top = bottom + inline.Size.Y;
        corners[0] += new Vector3(left, top, 0);
        corners[1] += new Vector3(right, top, 0);
        corners[2] += new Vector3(right, bottom, 0);
        corners[3] += new Vector3(left, bottom, 0);
    }

    /// <summary>Computes a link's click boxes, one per line.</summary>
    private void Measure(HrefInfo link)
    {
        link.Boxes.Clear();
        List<CharacterPlace> characters = Generator.Characters;
        Vector2 min = default, max = default;
        bool hasBox = false;
        int line = 0;
        for (int i = link.StartIndex; i <= link.EndIndex && i < characters.Count; i++)
        {
            CharacterPlace character = characters[i];
            // The space at which a line is wrapped hangs out of it.
            if (character.Size == 0 || tags.Output[i] == ' ' && i + 1 < characters.Count && characters[i + 1].Line > character.Line)
                continue;
            var topLeft = new Vector2(character.Cursor.X, character.Top);
            if (!hasBox || character.Line != line)
            {
                AddBox();
                min = max = topLeft;
                hasBox = true;
                line = character.Line;
            }

            Vector2 bottomRight = topLeft + new Vector2(character.Width, -character.Size);
            min = Vector2.Min(min, new(topLeft.X, bottomRight.Y));
            max = Vector2.Max(max, new(bottomRight.X, topLeft.Y));
        }

        AddBox();

        void AddBox()
        {
            if (hasBox)
                link.Boxes.Add(new Rect(min.X, min.Y, max.X - min.X, max.Y - min.Y));
        }
    }

    /// <summary>Underlines each click box with a stretched underscore glyph.</summary>
    private void AddUnderlines(VertexBuffer buffer)
    {
        lineGenerator.Generate("_", Settings() with { Horizontal = TextOverflow.Overflow, Vertical = TextOverflow.Overflow }, Vector2.One);
        if (lineGenerator.Vertices.Count < 4)
            return;
        Color32 color = (HrefClickColor with { A = HrefClickColor.A * Color.A }).To32();
        Span<UiVertex> corners = stackalloc UiVertex[4];
        foreach (HrefInfo link in tags.Links)
        {
            foreach (Rect box in link.Boxes)
            {
                CollectionsMarshal.AsSpan(lineGenerator.Vertices)[..4].CopyTo(corners);
                float right = box.X + box.Width, top = box.Y + UnderlineHeight * box.Height;
                corners[0].Position = new(box.X, top, 0);
                corners[1].Position = new(right, top, 0);
                corners[2].Position = new(right, box.Y, 0);
                corners[3].Position = new(box.X, box.Y, 0);
                // Sample only the middle of the underscore: stretched, its soft ends would fade over half the line.
                float middle = (corners[0].Uv0.X + corners[1].Uv0.X) / 2;
                foreach (ref UiVertex corner in corners)
                {
                    corner.Position += HrefOffsetPos;
                    corner.Uv0.X = middle;
                    corner.Color = color;
                }

                buffer.AddQuad(corners);
            }
        }
    }
}
