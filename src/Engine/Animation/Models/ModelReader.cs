using Engine.Graphics;
using SharpGLTF.Schema2;
using Material = SharpGLTF.Schema2.Material;
using Mesh = SharpGLTF.Schema2.Mesh;

namespace Engine.Animation;

/// <summary>Decodes a .glb file into a <see cref="ModelFile"/>.</summary>
internal sealed class ModelReader
{
    private readonly ModelRoot root;
    private readonly OrderedDictionary<Node, ModelNode> nodes = [];
    private readonly Dictionary<Image, ModelImage> images = [];
    private readonly Dictionary<Material, ModelMaterial> materials = [];
    private readonly Dictionary<Skin, ModelSkin> skins = [];
    private readonly Dictionary<(Mesh Mesh, Skin? Skin), ModelMesh[]> meshes = [];
    private readonly HashSet<(Type Kind, string Name)> partNames = [];
    private ModelMaterial? defaultMaterial;

    public ModelReader(byte[] glb)
    {
        GlbLimits.Check(glb);
        root = ModelRoot.ParseGLB(glb);
    }

    public static string NameOf(Node node) => node.Name ?? $"Node {node.LogicalIndex}";

    public ModelFile Read()
    {
        foreach (Material material in root.LogicalMaterials)
            materials.Add(material, new(UniqueName<Material>(material), material, ImageOf(material)));
        foreach (Node node in (root.DefaultScene ?? root.LogicalScenes.FirstOrDefault())?.VisualChildren ?? [])
            AddNode(node, parent: null);
        foreach (var (source, node) in nodes)
        {
            if (source.Mesh != null)
                node.Meshes = MeshesOf(source.Mesh, source.Skin);
        }

        // Content may also refer to a mesh that no node shows.
        foreach (Mesh unused in root.LogicalMeshes.Except(meshes.Keys.Select(key => key.Mesh)).ToList())
            MeshesOf(unused, skin: null);
        return new()
        {
            Nodes = [.. nodes.Values],
            Meshes = [.. meshes.Values.SelectMany(primitives => primitives)],
            Materials = defaultMaterial == null ? [.. materials.Values] : [.. materials.Values, defaultMaterial],
            Images = [.. images.Values],
            Clips = [.. root.LogicalAnimations.Select(clip => new ModelClip(UniqueName<ModelClip>(clip.Name ?? $"Clip {clip.LogicalIndex}"), clip))],
        };
    }

    private void AddNode(Node source, ModelNode? parent)
    {
        SharpGLTF.Transforms.AffineTransform pose = source.LocalTransform.GetDecomposed();
        var node = new ModelNode(NameOf(source), parent, new(GltfSpace.ToEngine(pose.Translation), GltfSpace.ToEngine(pose.Rotation), pose.Scale));
        nodes.Add(source, node);
        foreach (Node child in source.VisualChildren)
            AddNode(child, node);
    }

    private ModelImage? ImageOf(Material material)
    {
        if (material.FindChannel("BaseColor") is not { Texture.PrimaryImage: { } source } channel)
            return null;
        Wrap wrap = channel.TextureSampler is { WrapS: TextureWrapMode.CLAMP_TO_EDGE } ? Wrap.Clamp : Wrap.Repeat;
        if (!images.TryGetValue(source, out ModelImage? image))
            images.Add(source, image = new(UniqueName<Image>(source), source.Content.Content.ToArray(), wrap));
        return image;
    }

    private ModelMesh[] MeshesOf(Mesh mesh, Skin? skin)
    {
        if (meshes.TryGetValue((mesh, skin), out ModelMesh[]? known))
            return known;
        // The first primitive takes the mesh's name, the others "name 1", "name 2" and so on.
        return meshes[(mesh, skin)] =
        [
            .. from primitive in mesh.Primitives
               where primitive.GetVertexAccessor("POSITION") != null
               select new ModelMesh(UniqueName<Mesh>(mesh), primitive, MaterialOf(primitive), skin == null ? null : SkinOf(skin)),
        ];
    }

    private ModelMaterial MaterialOf(MeshPrimitive primitive) =>
        primitive.Material != null ? materials[primitive.Material] : defaultMaterial ??= new(UniqueName<Material>("Default"));

    private ModelSkin SkinOf(Skin source)
    {
        if (skins.TryGetValue(source, out ModelSkin? known))
            return known;
        if (source.JointsCount is 0 or > MeshSkin.MaxBones)
            throw new InvalidDataException($"A skin has {source.JointsCount} joints; it must have 1 to {MeshSkin.MaxBones}.");
        if (source.Joints.FirstOrDefault(joint => !nodes.ContainsKey(joint)) is { } stray)
            throw new InvalidDataException($"The joint \"{NameOf(stray)}\" is not in the scene.");
        ModelNode[] joints = [.. source.Joints.Select(joint => nodes[joint])];
        Matrix4[] inverses = [.. source.InverseBindMatrices.Select(GltfSpace.ToEngine)];
        return skins[source] = new()
        {
            Joints = joints,
            InverseBindMatrices = [.. joints.Select((_, i) => i < inverses.Length ? inverses[i] : Matrix4.Identity)],
            Root = source.Skeleton is { } top ? nodes.GetValueOrDefault(top, joints[0]) : joints[0],
        };
    }

    private string UniqueName<TKind>(LogicalChildOfRoot source) => UniqueName<TKind>(source.Name ?? $"{typeof(TKind).Name} {source.LogicalIndex}");

    private string UniqueName<TKind>(string wanted)
    {
        string name = wanted;
        for (int number = 1; !partNames.Add((typeof(TKind), name)); number++)
            name = $"{wanted} {number}";
        return name;
    }
}
