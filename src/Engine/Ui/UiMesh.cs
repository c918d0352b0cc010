using Engine.Application;
using Engine.Graphics;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>The mesh, material and texture that a canvas draws for an object.</summary>
[OnePerObject]
public sealed class UiMesh : Component
{
    private Material? material;
    private Texture? texture;
    private UiVertex[] vertices = [];
    private int[] triangles = [];
    private int vertexCount, indexCount;

    /// <summary>The material; nothing is drawn while it is null.</summary>
    public Material? Material { get => material; set => Change(ref material, value); }

    /// <summary>The texture; null uses the material's.</summary>
    public Texture? Texture { get => texture; set => Change(ref texture, value); }

    /// <summary>Copies the mesh's vertices and triangles; the caller keeps the mesh. Null draws nothing.</summary>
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
        MarkChanged();
    }

    internal UiRectangle Rectangle { get; private set; } = null!;

    internal UiGraphic? Graphic { get; set; }

    internal ReadOnlySpan<UiVertex> Vertices => vertices.AsSpan(0, vertexCount);

    internal ReadOnlySpan<int> Triangles => triangles.AsSpan(0, indexCount);

    /// <summary>Incremented by every change.</summary>
    internal int Version { get; private set; }

    /// <summary>Multiplies the vertex colours; controls show their state with it.</summary>
    internal Color Tint
    {
        get;
        set
        {
            if (field.Equals(value))
                return;
            field = value;
            MarkChanged();
        }
    } = Color.White;

    /// <summary>Whether the mesh is aligned to whole pixels, which keeps text sharp.</summary>
    internal bool SnapsToPixels { get; set; }

    /// <summary>For text, the canvas scale at which the glyphs were rasterized.</summary>
    internal float Scale { get; set; }

    /// <summary>Multiplies the alpha of the vertex colours.</summary>
    internal float Opacity
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            MarkChanged();
        }
    } = 1;

    /// <summary>The <see cref="CanvasPainter"/>'s cached state for this mesh.</summary>
    internal MeshDrawState Part;

    internal void CopyFrom(VertexBuffer buffer)
    {
        Resize(buffer.Count, buffer.Triangles.Length);
        buffer.Vertices.CopyTo(vertices);
        buffer.Triangles.CopyTo(triangles);
        MarkChanged();
    }

    internal void MarkChanged()
    {
        Version++;
        Module<UiState>.OrNull?.MarkChanged();
    }

    internal override void Attached() => Rectangle = UiRectangle.Of(SceneObject);

    internal override void SwitchedOn() => MarkChanged();

    internal override void SwitchedOff() => MarkChanged();

    private void Resize(int vertexCount, int indexCount)
    {
        // Texts often change their length, so grow with spare capacity.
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
        MarkChanged();
    }
}
