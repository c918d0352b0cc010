namespace Engine.Animation;

/// <summary>
/// The decoded content of a .glb file in engine coordinates. It needs no running engine, so tools can read models on any thread.
/// The names of images, materials, meshes and clips are unique per kind; content refers to them as "@path#name".
/// </summary>
public sealed class ModelFile
{
    /// <summary>The nodes of the default scene, each parent before its children.</summary>
    public required IReadOnlyList<ModelNode> Nodes { get; init; }

    /// <summary>Each mesh once, even if several nodes use it.</summary>
    public required IReadOnlyList<ModelMesh> Meshes { get; init; }

    /// <summary>The file's materials, and a default one if a mesh has none.</summary>
    public required IReadOnlyList<ModelMaterial> Materials { get; init; }

    /// <summary>The images that materials use as their base colour.</summary>
    public required IReadOnlyList<ModelImage> Images { get; init; }

    public required IReadOnlyList<ModelClip> Clips { get; init; }

    /// <summary>Decodes a .glb file. Throws <see cref="InvalidDataException"/> when it is damaged or exceeds the engine's limits.</summary>
    public static ModelFile Read(byte[] glb)
    {
        try
        {
            return new ModelReader(glb).Read();
        }
        catch (Exception e) when (e is not InvalidDataException)
        {
            // The parser's own messages, such as "The method or operation is not implemented", don't say that the file is at fault.
            throw new InvalidDataException($"The model is damaged or uses an unsupported feature ({e.Message})", e);
        }
    }
}
