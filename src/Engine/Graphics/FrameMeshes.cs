using System.Runtime.InteropServices;
using Engine.Application;

namespace Engine.Graphics;

/// <summary>Holds the meshes and lines queued through <see cref="Drawing"/> until the cameras have drawn them.</summary>
internal sealed class FrameMeshes(GraphicsState graphics, Clocks clocks)
{
    private const double KeptSeconds = 1;

    private static readonly VertexLayout lineLayout = new(16,
        new(VertexAttribute.Position, VertexFormat.Float3, 0), new(VertexAttribute.Color, VertexFormat.Color32, 12));

    private readonly Dictionary<List<Matrix4>, InstanceList> instanceLists = [];
    private readonly List<(Vector3 A, Vector3 B, Color32 Color, double Until)> lines = [];
    private readonly List<List<Matrix4>> expired = [];
    private readonly List<InstanceList> replaced = [];
    private LineEnd[] ends = [];
    private int[] indices = [];
    private Geometry? lineGeometry;
    private bool areLinesDirty;

    /// <summary>The meshes queued for this frame.</summary>
    public List<FrameMesh> Meshes { get; } = [];

    /// <summary>The total number of instance matrices uploaded to the GPU.</summary>
    public long UploadedMatrices { get; private set; }

    public int LineCount => lines.Count;

    /// <summary>The geometry of all current lines, with two indices per line.</summary>
    public Geometry Lines
    {
        get
        {
            lineGeometry ??= new(lineLayout) { IsLines = true };
            if (areLinesDirty)
                WriteLines(lineGeometry);
            areLinesDirty = false;
            return lineGeometry;
        }
    }

    public void Add(Mesh mesh, in Matrix4 matrix, Material material, int layer) => Meshes.Add(new(mesh, material, matrix, layer, null));

    public void Add(Mesh mesh, Material material, List<Matrix4> matrices, int layer, int version)
    {
        if (graphics.Device is not { } device || matrices.Count == 0)
            return;
        if (!instanceLists.TryGetValue(matrices, out InstanceList? list))
            instanceLists[matrices] = list = new(device);
        if (list.Version != version)
        {
            if (list.IsQueued)
            {
                replaced.Add(list);
                instanceLists[matrices] = list = new(device);
            }

            list.Write(CollectionsMarshal.AsSpan(matrices), version);
            UploadedMatrices += matrices.Count;
        }

        (list.IsQueued, list.DrawnAt) = (true, clocks.UnscaledNow);
        Add(list.Plain);
        Add(list.Mirrored);

        void Add(InstanceBuffer instances)
        {
            if (instances.Count > 0)
                Meshes.Add(new(mesh, material, instances.First, layer, instances));
        }
    }

    public void AddLine(Vector3 a, Vector3 b, Color32 color, float seconds)
    {
        lines.Add((a, b, color, clocks.Now + seconds));
        areLinesDirty = true;
    }

    /// <summary>Drops this frame's meshes, expired lines and idle instance buffers. Called after all cameras have drawn.</summary>
    public void EndFrame()
    {
        Meshes.Clear();
        if (lines.Count > 0)
            areLinesDirty |= lines.RemoveAll(line => line.Until <= clocks.Now) > 0;
        foreach (InstanceList list in replaced)
            list.Dispose();
        replaced.Clear();
        foreach (var (matrices, list) in instanceLists)
        {
            list.IsQueued = false;
            if (clocks.UnscaledNow - list.DrawnAt > KeptSeconds)
                expired.Add(matrices);
        }

        foreach (List<Matrix4> matrices in expired)
        {
            instanceLists[matrices].Dispose();
            instanceLists.Remove(matrices);
        }

        expired.Clear();
    }

    private void WriteLines(Geometry geometry)
    {
        if (ends.Length < lines.Count * 2)
        {
            ends = new LineEnd[lines.Count * 4];
            indices = [.. Enumerable.Range(0, ends.Length)];
            geometry.WriteIndices(0, indices);
        }

        for (int i = 0; i < lines.Count; i++)
        {
            ends[2 * i] = new(lines[i].A, lines[i].Color);
            ends[2 * i + 1] = new(lines[i].B, lines[i].Color);
        }

        geometry.WriteVertices<LineEnd>(0, ends.AsSpan(0, lines.Count * 2));
    }

    private readonly record struct LineEnd(Vector3 Position, Color32 Color);
}

/// <summary>A mesh queued for one frame. With an instance buffer, the matrix is the first instance's.</summary>
internal readonly record struct FrameMesh(Mesh Mesh, Material Material, Matrix4 Matrix, int Layer, InstanceBuffer? Instances);
