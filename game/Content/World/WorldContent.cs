using System.Text;

namespace Content.World;

/// <summary>The generated files of the panel "World". Its template, pipeline, materials and shaders are text files in "Main".</summary>
internal static class WorldContent
{
    private const string Assets = "Main/Assets/BrennAssets/ModelTemplate/world/", RawFiles = "Main/Assets/BrennAssets/BinaryData/world/";

    // Both editions get the same files, and none is needed while the last build is up to date.
    private static readonly Lazy<Island> island = new(static () => new());
    private static readonly Lazy<Placements> placements = new(static () => new(island.Value));

    private static readonly Dictionary<string, Lazy<byte[]>> generated = new()
    {
        [Assets + "map.png"] = new(static () => GroundTextures.Map(island.Value)),
        [Assets + "detail.png"] = new(GroundTextures.Detail),
        [Assets + "landmarks.glb"] = new(static () => SolidFile.Write(Landmarks.Make(island.Value))),
        [Assets + "ornaments.glb"] = new(static () => SolidFile.Write(Placements.Meshes())),
        [Assets + "ornaments.data"] = new(static () => Encoding.UTF8.GetBytes(Placements.Resources())),
        [RawFiles + "near.bytes"] = new(static () => placements.Value.ToFile(isDetailed: true)),
        [RawFiles + "far.bytes"] = new(static () => placements.Value.ToFile(isDetailed: false)),
    };

    public static void AddTo(SourceFolder files)
    {
        foreach (var (path, file) in generated)
            files.Make(path, () => file.Value);
    }
}
