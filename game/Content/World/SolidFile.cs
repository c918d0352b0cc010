/*
 * Turns each solid into a mesh with one primitive and a scene node of the same name. Positions,
 * normals, colours and triangle indices each get their own accessor and buffer view. Mirroring x
 * and reversing the triangles belong together: either one alone would turn the faces inside out.
 */
using System.Numerics;
using Engine.Maths;
using SharpGLTF.Schema2;

namespace Content.World;

/// <summary>Writes solids as the named meshes of a .glb file.</summary>
internal static class SolidFile
{
    public static byte[] Write(IEnumerable<Solid> solids)
    {
        ModelRoot model = ModelRoot.CreateModel();
        foreach (Solid solid in solids)
        {
            Mesh mesh = model.CreateMesh(solid.Name);
            MeshPrimitive primitive = mesh.CreatePrimitive();
            primitive.SetVertexAccessor("POSITION", Attribute(model, [.. solid.Vertices.Select(static vertex => Mirror(vertex.Position))]));
            primitive.SetVertexAccessor("NORMAL", Attribute(model, [.. solid.Vertices.Select(static vertex => Mirror(vertex.Normal))]));
            // glTF defines COLOR_0 as linear, whereas the solids hold sRGB colours.
            primitive.SetVertexAccessor("COLOR_0", Attribute(model, [.. solid.Vertices.Select(static vertex => Srgb.ToLinear(vertex.Color))]));

            // Mirroring flips the winding, so the triangle (0, 1, 2) is written as (2, 1, 0).
            int[] indices = [.. solid.Triangles.Chunk(3).SelectMany(static triangle => triangle.Reverse())];
            Accessor accessor = model.CreateAccessor();
            accessor.SetIndexData(View<int>(model, indices, BufferMode.ELEMENT_ARRAY_BUFFER), 0, indices.Length, IndexEncodingType.UNSIGNED_INT);
            primitive.SetIndexAccessor(accessor);
            // UseScene creates the scene for the first solid and returns the same one afterwards.
            model.UseScene(0).CreateNode(solid.Name).Mesh = mesh;
        }

        return [.. model.WriteGLB()];
    }

    // glTF is right-handed; the engine mirrors x back when it reads the file.
    private static Vector3 Mirror(Vector3 v) => v with { X = -v.X };

    private static Accessor Attribute(ModelRoot model, Vector3[] values) => Attribute(model, values, SharpGLTF.Memory.AttributeFormat.Float3);

    private static Accessor Attribute(ModelRoot model, Vector4[] values) => Attribute(model, values, SharpGLTF.Memory.AttributeFormat.Float4);

    /// <summary>
    /// The format must match the memory layout of T, since View passes on the raw bytes without
    /// converting them.
    /// </summary>
    private static Accessor Attribute<T>(ModelRoot model, T[] values, SharpGLTF.Memory.AttributeFormat format) where T : struct
    {
        Accessor accessor = model.CreateAccessor();
        accessor.SetVertexData(View(model, values, BufferMode.ARRAY_BUFFER), 0, values.Length, format);
        return accessor;
    }

    private static BufferView View<T>(ModelRoot model, T[] values, BufferMode mode) where T : struct =>
        model.UseBufferView(System.Runtime.InteropServices.MemoryMarshal.AsBytes(values.AsSpan()).ToArray(), target: mode);
}
