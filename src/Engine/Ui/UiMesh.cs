using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>What a canvas draws for an object.</summary>
[OnePerObject]
public sealed class UiMesh : Component
{
    private Material? material;
    private Texture? texture;
    private UiVertex[] vertices = [];
    private int[] triangles = [];
    private int vertexCount, indexCount;

    /// <summary>How it is drawn.</summary>
    public Material? Material { get => material; set => Change(ref material, value); }

    /// <summary>What is drawn; null: the material's texture.</summary>
    public Texture? Texture { get => texture; set => Change(ref texture, value); }

    /// <summary>Hands over a mesh; null draws nothing.</summary>
    public void SetMesh(Mesh? mesh)
    {
        ThrowIfDestroyed();
        int count = mesh == null ? 0 : mesh.Positions.Length;
        Resize(count, mesh == null ? 0 : mesh.Triangles.Length);
        for (int i = 0; i < count; i++)
        {
            vertices[i] = new UiVertex
            {
                Position = mesh!.Positions[i],
                Normal = i < mesh.Normals.Length ? mesh.Normals[i] : -Vector3.UnitZ,
                Color = i < mesh.Colors.Length ? mesh.Colors[i] : new Color32(255, 255, 255),
                Uv0 = i < mesh.Uv.Length ? mesh.Uv[i] : default,
            };
        }

        mesh?.Triangles.CopyTo(triangles, 0);
        NoteChange();
    }

    internal UiRectangle Rectangle { get; private set; } = null!;

    internal UiGraphic? Graphic { get; set; }

    internal ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, vertexCount);

    internal ReadOnlySpan<int> Triangles => triangles.AsSpan(0, indexCount);

    /// <summary>Rises with every change.</summary>
    internal int Version { get; private set; }

    /// <summary>A colour over all others, as controls show their state.</summary>
    internal Color Tint
    {
        get;
        set
        {
            if (field.Equals(value))
                return;
            field = value;
            NoteChange();
        }
    } = Color.White;

    /// <summary>Whether it stands on whole pixels, as texts do to stay sharp.</summary>
    internal bool SnapsToPixels { get; set; }

    /// <summary>For a text the pixels per unit for which its letters were drawn.</summary>
    internal float Scale { get; set; }

    /// <summary>How opaque it is, whatever its colours are.</summary>
    internal float Opacity
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            NoteChange();
        }
    } = 1;

    /// <summary>What the canvas keeps for it.</summary>
    internal DrawnPart Part;

    internal void Take(VertexBuffer buffer)
    {
        Resize(buffer.Count, buffer.Triangles.Length);
        buffer.Vertices.CopyTo(vertices);
        buffer.Triangles.CopyTo(triangles);
        NoteChange();
    }

    internal void NoteChange()
    {
        Version++;
        Module<UiState>.OrNull?.NoteChange();
    }

    internal override void Attached() => Rectangle = UiRectangle.Of(SceneObject);

    internal override void SwitchedOn() => NoteChange();

    internal override void SwitchedOff() => NoteChange();

    private void Resize(int vertexCount, int indexCount)
    {
        // Texts change their length often: some room saves a new array.
        if (vertices.Length < vertexCount)
            vertices = new UiVertex[vertices.Length == 0 ? vertexCount : vertexCount + vertexCount / 2];
        if (triangles.Length < indexCount)
            triangles = new int[triangles.Length == 0 ? indexCount : indexCount + indexCount / 2];
        (this.vertexCount, this.indexCount) = (vertexCount, indexCount);
    }

    private void Change<T>(ref T? member, T? value) where T : EngineObject
    {
        ThrowIfDestroyed();
        if (ReferenceEquals(member, value))
            return;
        member = value;
        NoteChange();
    }
}
