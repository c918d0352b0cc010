using System.Buffers.Binary;
using System.Text.Json;

namespace Engine.Animation;

/// <summary>Refuses .glb files that the engine can't read, and those on which the parser would never finish, overflow the stack or take too much memory.</summary>
internal static class GlbLimits
{
    private const int FileHeaderSize = 12;
    private const int ChunkHeaderSize = 8;
    private const int MaxDepth = 256;

    // Primitives and channels may share accessors, and each use is decoded anew.
    private const int MaxElementsPerFileByte = 4;

    /// <summary>Throws <see cref="InvalidDataException"/> when the file's chunks, node hierarchy or element counts are implausible.</summary>
    public static void Check(byte[] glb)
    {
        using JsonDocument document = JsonDocument.Parse(JsonChunk(glb));
        JsonElement root = document.RootElement;
        if (Items(root, "images").Concat(Items(root, "buffers")).Any(IsInOtherFile))
            throw new InvalidDataException("It refers to other files, such as images: export it with all data in the .glb.");
        if (Items(root, "extensionsRequired").Select(name => name.GetString()).FirstOrDefault(IsCompression) is { } compression)
            throw new InvalidDataException($"It uses {compression}: export it without compression.");
        JsonElement[] nodes = [.. Items(root, "nodes")];
        if (nodes.Any(static node => node.TryGetProperty("extensions", out JsonElement used) && used.TryGetProperty("EXT_mesh_gpu_instancing", out _)))
            throw new InvalidDataException("It uses EXT_mesh_gpu_instancing: export it without instancing.");
        CheckHierarchy(nodes);
        CheckSizes(root, glb.Length);
    }

    private static ReadOnlyMemory<byte> JsonChunk(byte[] glb)
    {
        if (glb.Length < FileHeaderSize + ChunkHeaderSize || !glb.AsSpan().StartsWith("glTF"u8))
            throw new InvalidDataException("It is not a binary glTF file.");
        for (long start = FileHeaderSize; start + ChunkHeaderSize <= glb.Length;)
        {
            start += ChunkHeaderSize + ChunkLength(start);
            if (start > glb.Length)
                throw new InvalidDataException("It is cut short: a chunk is longer than the file.");
        }

        return glb.AsMemory(FileHeaderSize + ChunkHeaderSize, (int)ChunkLength(FileHeaderSize));

        long ChunkLength(long start) => BinaryPrimitives.ReadUInt32LittleEndian(glb.AsSpan((int)start));
    }

    private static bool IsInOtherFile(JsonElement data) =>
        data.TryGetProperty("uri", out JsonElement uri) && uri.GetString()?.StartsWith("data:", StringComparison.Ordinal) == false;

    private static bool IsCompression(string? extension) => extension?.EndsWith("_compression", StringComparison.Ordinal) == true || extension == "KHR_texture_basisu";

    private static void CheckHierarchy(JsonElement[] nodes)
    {
        var parents = new Dictionary<int, int>();
        for (int node = 0; node < nodes.Length; node++)
        {
            foreach (JsonElement child in Items(nodes[node], "children"))
            {
                if (!parents.TryAdd(child.GetInt32(), node))
                    throw new InvalidDataException($"Node {child} has more than one parent.");
            }
        }

        for (int node = 0; node < nodes.Length; node++)
        {
            int depth = 0;
            for (int above = node; parents.TryGetValue(above, out above);)
            {
                if (above == node)
                    throw new InvalidDataException($"Node {node} is its own descendant.");
                if (++depth > MaxDepth)
                    throw new InvalidDataException($"Node {node} has more than {MaxDepth} ancestors, or they form a cycle.");
            }
        }
    }

    private static void CheckSizes(JsonElement root, long fileSize)
    {
        JsonElement[] accessors = [.. Items(root, "accessors")];
        long[] counts = [.. accessors.Select(accessor => accessor.GetProperty("count").GetInt64())];
        if (counts.Any(count => count < 0 || count > fileSize))
            throw new InvalidDataException("An accessor has more elements than the file can hold.");
        long elements = 0;
        foreach (JsonElement primitive in Items(root, "meshes").SelectMany(mesh => Items(mesh, "primitives")))
            elements += CountOf(primitive, "indices") + CountOf(primitive.GetProperty("attributes"), "POSITION");
        foreach (JsonElement animation in Items(root, "animations"))
        {
            long[] keys = [.. Items(animation, "samplers").Select(KeysOf)];
            elements += Items(animation, "channels").Sum(channel => keys.ElementAtOrDefault(channel.GetProperty("sampler").GetInt32()));
        }

        if (elements > fileSize * MaxElementsPerFileByte)
            throw new InvalidDataException($"It would expand to {elements} vertices and keys, far more than its {fileSize} bytes hold.");

        long CountOf(JsonElement owner, string name) => owner.TryGetProperty(name, out JsonElement index) ? counts.ElementAtOrDefault(index.GetInt32()) : 0;

        // Splines are resampled, which multiplies their keys.
        long KeysOf(JsonElement sampler)
        {
            long keys = CountOf(sampler, "input");
            if (keys == 0 || !sampler.TryGetProperty("interpolation", out JsonElement mode) || !mode.ValueEquals("CUBICSPLINE"))
                return keys;
            double seconds = RangeOf(accessors[sampler.GetProperty("input").GetInt32()]);
            return (long)Math.Clamp(keys + seconds * ModelClip.SplineSamplesPerSecond, keys, keys * ModelClip.MaxSamplesPerSplineKey);
        }
    }

    /// <summary>The stated range of a scalar accessor's values, which the parser verifies; infinite if it is not stated.</summary>
    private static double RangeOf(JsonElement accessor) =>
        accessor.TryGetProperty("min", out JsonElement min) && accessor.TryGetProperty("max", out JsonElement max)
            ? (double)max[0].GetSingle() - min[0].GetSingle()
            : double.PositiveInfinity;

    private static IEnumerable<JsonElement> Items(JsonElement owner, string name) =>
        owner.TryGetProperty(name, out JsonElement list) ? list.EnumerateArray() : [];
}
