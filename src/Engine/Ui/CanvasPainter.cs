using System.Runtime.InteropServices;
using Engine.Application;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Scene;
using Engine.Text;

namespace Engine.Ui;

/// <summary>Batches the meshes of a canvas into few draw calls, and caches them while nothing changes.</summary>
internal sealed class CanvasPainter(Canvas canvas) : IDisposable
{
    /// <summary>The memory layout of <see cref="UiVertex"/>.</summary>
    public static readonly VertexLayout Layout = new(Marshal.SizeOf<UiVertex>(),
        new(VertexAttribute.Position, VertexFormat.Float3, 0), new(VertexAttribute.Normal, VertexFormat.Float3, 12),
        new(VertexAttribute.Tangent, VertexFormat.Float4, 24), new(VertexAttribute.Color, VertexFormat.Color32, 40),
        new(VertexAttribute.Uv0, VertexFormat.Float2, 44), new(VertexAttribute.Uv1, VertexFormat.Float2, 52),
        new(VertexAttribute.Uv2, VertexFormat.Float2, 60), new(VertexAttribute.Uv3, VertexFormat.Float2, 68));

    private readonly Geometry geometry = new(Layout);
    private readonly List<Batch> batches = [];
    private List<UiMesh> meshes = [], formerMeshes = [];
    private List<ClipEdges> clips = [], formerClips = [];
    private UiVertex[] moved = [];
    private int[] indices = [];
    private int seenStructure = -1, seenChanges = -1;
    private int pendingStart, pendingCount;
    private int usedVertices, neededVertices, generation;
    private bool needsBatches;

    /// <summary>The meshes of the canvas in draw order, back to front.</summary>
    public List<UiMesh> Meshes => meshes;

    /// <summary>The canvases nested directly in this one, in hierarchy order.</summary>
    public List<Canvas> Inner { get; } = [];

    /// <summary>Updates vertices and batches with the changes since the last call.</summary>
    public void Update()
    {
        UiState ui = Module<UiState>.Current;
        if (ui.Changes == seenChanges && ui.Structure == seenStructure)
            return;
        if (ui.Structure != seenStructure)
        {
            seenStructure = ui.Structure;
            Collect();
        }

        seenChanges = ui.Changes;
        UpdateClips();
        CompactIfSparse();
        Canvas root = canvas.Outermost;
        foreach (UiMesh mesh in meshes)
            Update(mesh, root);
        FlushVertices();
        if (needsBatches)
            MakeBatches();
    }

    public void AddTo(DrawList list, LayerSet shown)
    {
        Update();
        if (batches.Count == 0)
            return;
        Canvas root = canvas.Outermost;
        Matrix4 place = root.Transform.LocalToWorld;
        foreach (ref readonly Batch batch in CollectionsMarshal.AsSpan(batches))
        {
            bool isDestroyed = batch.Texture is not null && batch.Texture == null;
            if (!shown.Has(batch.Layer) || isDestroyed || batch.Material == null)
                continue;
            list.Add(new DrawItem
            {
                Order = canvas.Order,
                Distance = root.IsOverlay ? 0 : root.Distance,
                Geometry = geometry,
                FirstIndex = batch.FirstIndex,
                IndexCount = batch.IndexCount,
                Matrix = place,
                Material = batch.Material,
                MainTexture = batch.Texture,
                Clip = batch.Clip == 0 ? DrawItem.Unclipped : clips[batch.Clip].Edges,
            });
        }
    }

    /// <summary>Whether a point in root canvas space lies inside all clip rectangles that apply to the mesh.</summary>
    public bool IsInClip(UiMesh mesh, Vector2 point) => Areas.Contains(clips[mesh.Part.Clip].Edges, point);

    public void Dispose() => geometry.Dispose();

    private void Collect()
    {
        (meshes, formerMeshes) = (formerMeshes, meshes);
        (clips, formerClips) = (formerClips, clips);
        meshes.Clear();
        Inner.Clear();
        clips.Clear();
        clips.Add(new ClipEdges(null, 0) { Edges = Areas.Everything });
        if (canvas.IsActive)
        {
            var (clip, alpha) = CollectAbove(canvas.Transform.Parent);
            Collect(canvas.Transform, clip, alpha);
        }

        needsBatches |= !CollectionsMarshal.AsSpan(meshes).SequenceEqual(CollectionsMarshal.AsSpan(formerMeshes));
        formerMeshes.Clear();
    }

    /// <summary>Collects the clip rectangles and group alphas of the ancestors, which also apply to a nested canvas.</summary>
    private (int Clip, float Alpha) CollectAbove(Transform? t)
    {
        if (t is null)
            return (0, 1);
        var (clip, alpha) = CollectAbove(t.Parent);
        foreach (Component component in t.SceneObject.Components)
            Enter(component, ref clip, ref alpha);
        return (clip, alpha);
    }

    private void Enter(Component component, ref int clip, ref float alpha)
    {
        if (component is GroupAlpha { IsActive: true } group)
        {
            alpha *= Math.Clamp(group.Alpha, 0, 1);
        }
        else if (component is ClipRectangle { IsActive: true } rectangle)
        {
            Vector4 edges = clips.Count < formerClips.Count && ReferenceEquals(formerClips[clips.Count].Rectangle, rectangle)
                ? formerClips[clips.Count].Edges
                : default;
            clips.Add(new ClipEdges(rectangle, clip) { Edges = edges });
            clip = clips.Count - 1;
        }
    }

    private void Collect(Transform t, int clip, float alpha)
    {
        int ownClip = clip;
        UiMesh? mesh = null;
        foreach (Component component in t.SceneObject.Components)
        {
            if (component.IsPendingDestroy)
                continue;
            // A nested canvas draws its own subtree; while it is disabled, the subtree isn't drawn at all.
            if (component is Canvas other && !ReferenceEquals(other, canvas))
            {
                Inner.Add(other);
                return;
            }

            mesh ??= component as UiMesh;
            Enter(component, ref clip, ref alpha);
        }

        if (mesh is not null)
        {
            ref MeshDrawState part = ref mesh.Part;
            needsBatches |= part.Clip != ownClip || part.Layer != t.SceneObject.Layer;
            part.Clip = ownClip;
            part.Layer = t.SceneObject.Layer;
            if (part.Alpha != alpha)
            {
                part.Alpha = alpha;
                part.SeenVersion = -1;
            }

            meshes.Add(mesh);
        }

        foreach (Transform child in t.Children)
        {
            if (child.SceneObject.OrNull() is { ActiveInTree: true })
                Collect(child, clip, alpha);
        }
    }

    private void UpdateClips()
    {
        foreach (ref ClipEdges clip in CollectionsMarshal.AsSpan(clips))
        {
            if (clip.Rectangle is null)
                continue;
            Vector4 edges = Areas.Intersect(clip.Rectangle.Edges(), clips[clip.Above].Edges);
            if (edges == clip.Edges)
                continue;
            clip.Edges = edges;
            needsBatches = true;
        }
    }

    /// <summary>Meshes that grew or were removed leave gaps in the vertex buffer; when it is mostly gaps, all meshes are rewritten.</summary>
    private void CompactIfSparse()
    {
        if (usedVertices <= 4096 || usedVertices <= neededVertices * 3)
            return;
        usedVertices = 0;
        generation++;
    }

    private void Update(UiMesh mesh, Canvas root)
    {
        ref MeshDrawState part = ref mesh.Part;
        UiRectangle rectangle = mesh.Rectangle;
        bool isMine = ReferenceEquals(part.Painter, this) && part.Generation == generation;
        bool isShown = mesh.IsActive && mesh.Graphic is not ({ IsActive: false } or { IsPendingDestroy: true });
        if (isMine && part.SeenMoves == rectangle.Moves && part.SeenVersion == mesh.Version && part.IsShown == isShown)
            return;
        // A label that comes from a canvas with another scale, or was away when this one's changed, needs its glyphs at the new size.
        if (mesh.SnapsToPixels && mesh.Scale != root.Scale && mesh.Graphic is { IsRemoved: false } text)
            text.TryMarkVerticesDirty();
        Matrix4 place = rectangle.InCanvas;
        part.SeenMoves = rectangle.Moves;
        if (isMine && part.SeenVersion == mesh.Version && place == part.Place && part.IsShown == isShown)
            return;

        part.Place = place;
        part.SeenVersion = mesh.Version;
        part.IsShown = isShown;
        ReadOnlySpan<UiVertex> vertices = mesh.Vertices;
        if (!isMine || vertices.Length > part.Capacity)
        {
            part.Painter = this;
            part.Generation = generation;
            part.FirstVertex = usedVertices;
            part.Capacity = vertices.Length + (isMine ? vertices.Length / 4 : 0);
            usedVertices += part.Capacity;
            needsBatches = true;
        }

        bool isVisible = isShown && part.Alpha > 0 && mesh.Opacity > 0 && mesh.Triangles.Length > 0;
        Vector4 bounds = isVisible ? Write(mesh, place, root) : Areas.Nothing;
        needsBatches |= bounds != part.Bounds || part.IndexCount != mesh.Triangles.Length
            || !ReferenceEquals(part.Material, mesh.Material) || !ReferenceEquals(part.Texture, mesh.Texture);
        part.Bounds = bounds;
        part.IndexCount = mesh.Triangles.Length;
        part.Material = mesh.Material;
        part.Texture = mesh.Texture;
    }

    /// <summary>
    /// Transforms the vertices into canvas space and queues them for upload.
    /// The returned bounds include the mesh's rectangle, so that a mere change of text doesn't cause rebatching.
    /// </summary>
    private Vector4 Write(UiMesh mesh, Matrix4 place, Canvas root)
    {
        ref MeshDrawState part = ref mesh.Part;
        if (mesh.SnapsToPixels && IsTranslationOnly(place))
        {
            Vector2 snapped = root.SnapToPixel(new(place[0, 3], place[1, 3]));
            (place[0, 3], place[1, 3]) = (snapped.X, snapped.Y);
        }

        ReadOnlySpan<UiVertex> vertices = mesh.Vertices;
        if (pendingCount > 0 && pendingStart + pendingCount != part.FirstVertex)
            FlushVertices();
        if (pendingCount == 0)
            pendingStart = part.FirstVertex;
        if (moved.Length < pendingCount + part.Capacity)
            Array.Resize(ref moved, Math.Max(moved.Length * 2, pendingCount + part.Capacity));

        Vector4 bounds = Areas.TransformBounds(place, mesh.Rectangle.Edges);
        Color tint = mesh.Tint;
        tint.A *= part.Alpha * mesh.Opacity;
        bool isTinted = !tint.Equals(Color.White);
        Span<UiVertex> target = moved.AsSpan(pendingCount, vertices.Length);
        vertices.CopyTo(target);
        foreach (ref UiVertex vertex in target)
        {
            vertex.Position = place.Point(vertex.Position);
            bounds = Areas.Enclose(bounds, new(vertex.Position.X, vertex.Position.Y));
            if (isTinted)
                vertex.Color = ((Color)vertex.Color * tint).To32();
        }

        // Write the spare capacity too, so that adjacent meshes go to the GPU in one upload.
        moved.AsSpan(pendingCount + vertices.Length, part.Capacity - vertices.Length).Clear();
        pendingCount += part.Capacity;
        return bounds;
    }

    /// <summary>Whether the matrix has no rotation or scale, apart from the rounding errors that reparenting causes.</summary>
    private static bool IsTranslationOnly(in Matrix4 place)
    {
        const float tolerance = 0.0001f;
        return MathF.Abs(place[0, 0] - 1) < tolerance && MathF.Abs(place[1, 1] - 1) < tolerance
            && MathF.Abs(place[0, 1]) < tolerance && MathF.Abs(place[1, 0]) < tolerance;
    }

    private void FlushVertices()
    {
        if (pendingCount > 0)
            geometry.WriteVertices<UiVertex>(pendingStart, moved.AsSpan(0, pendingCount));
        pendingCount = 0;
    }

    /// <summary>Batches in hierarchy order. A mesh joins an earlier compatible batch if it overlaps nothing that is drawn after that batch.</summary>
    private void MakeBatches()
    {
        needsBatches = false;
        batches.Clear();
        neededVertices = 0;
        Span<UiMesh> all = CollectionsMarshal.AsSpan(meshes);
        for (int i = 0; i < all.Length; i++)
        {
            ref MeshDrawState part = ref all[i].Part;
            neededVertices += part.Capacity;
            Vector4 visible = Areas.Intersect(part.Bounds, clips[part.Clip].Edges);
            if (Areas.IsEmpty(visible) || part.Material is null)
                continue;
            part.Visible = visible;
            part.Next = -1;
            int found = FindBatch(all, part);
            if (found < 0)
            {
                batches.Add(new Batch
                {
                    Material = part.Material,
                    Texture = part.Texture,
                    Clip = part.Clip,
                    Layer = part.Layer,
                    First = i,
                    Last = i,
                    Bounds = visible,
                    IndexCount = part.IndexCount,
                });
                continue;
            }

            ref Batch batch = ref CollectionsMarshal.AsSpan(batches)[found];
            all[batch.Last].Part.Next = i;
            batch.Last = i;
            batch.IndexCount += part.IndexCount;
            batch.Bounds = new(Math.Min(batch.Bounds.X, visible.X), Math.Min(batch.Bounds.Y, visible.Y),
                Math.Max(batch.Bounds.Z, visible.Z), Math.Max(batch.Bounds.W, visible.W));
        }

        WriteIndices(all);
    }

    private int FindBatch(ReadOnlySpan<UiMesh> all, in MeshDrawState part)
    {
        ReadOnlySpan<Batch> made = CollectionsMarshal.AsSpan(batches);
        for (int b = made.Length - 1; b >= 0; b--)
        {
            ref readonly Batch batch = ref made[b];
            if (ReferenceEquals(batch.Material, part.Material) && ReferenceEquals(batch.Texture, part.Texture)
                && batch.Clip == part.Clip && batch.Layer == part.Layer)
                return b;
            if (!Areas.Overlap(batch.Bounds, part.Visible))
                continue;
            for (int i = batch.First; i >= 0; i = all[i].Part.Next)
            {
                if (Areas.Overlap(all[i].Part.Visible, part.Visible))
                    return -1;
            }
        }

        return -1;
    }

    private void WriteIndices(ReadOnlySpan<UiMesh> all)
    {
        int count = 0;
        foreach (ref Batch batch in CollectionsMarshal.AsSpan(batches))
        {
            batch.FirstIndex = count;
            if (indices.Length < count + batch.IndexCount)
                Array.Resize(ref indices, Math.Max(indices.Length * 2, count + batch.IndexCount));
            for (int i = batch.First; i >= 0; i = all[i].Part.Next)
            {
                int first = all[i].Part.FirstVertex;
                foreach (int corner in all[i].Triangles)
                    indices[count++] = first + corner;
            }
        }

        geometry.WriteIndices(0, indices.AsSpan(0, count));
    }

    private struct ClipEdges(ClipRectangle? rectangle, int above)
    {
        public readonly ClipRectangle? Rectangle = rectangle;
        public readonly int Above = above;
        public Vector4 Edges;
    }

    /// <summary>One draw call. Its meshes form a linked list of indices, from First to Last through <see cref="MeshDrawState.Next"/>.</summary>
    private struct Batch
    {
        public Material Material;
        public Texture? Texture;
        public int Clip, Layer, First, Last, FirstIndex, IndexCount;
        public Vector4 Bounds;
    }
}

/// <summary>The state that a <see cref="CanvasPainter"/> caches for each mesh.</summary>
internal struct MeshDrawState
{
    public CanvasPainter? Painter;
    public int Generation, SeenVersion, SeenMoves, FirstVertex, Capacity, IndexCount, Clip, Layer, Next;
    public float Alpha;
    public bool IsShown;
    public Matrix4 Place;
    public Vector4 Bounds, Visible;
    public Material? Material;
    public Texture? Texture;
}
